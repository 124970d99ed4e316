package com.quarvel.kro;

import android.content.Context;
import android.content.Intent;
import cn.jpush.android.api.NotificationMessage;
import com.capacitor.jpush.PushMessageReceiver;

/** The push service leaves it to the app to open when the user taps a notification. */
public class NotificationReceiver extends PushMessageReceiver {

    @Override
    public void onNotifyMessageOpened(Context context, NotificationMessage message) {
        super.onNotifyMessageOpened(context, message);
        Intent client = context.getPackageManager().getLaunchIntentForPackage(context.getPackageName());
        if (client != null) context.startActivity(client);
    }
}
