package com.quarvel.kro;

import android.content.Context;
import android.content.Intent;
import cn.jpush.android.api.NotificationMessage;
import com.capacitor.jpush.PushMessageReceiver;

/** Opens the app when the user taps a notification, because the push service doesn't. */
public class NotificationReceiver extends PushMessageReceiver {

    @Override
    public void onNotifyMessageOpened(Context context, NotificationMessage message) {
        super.onNotifyMessageOpened(context, message);
        Intent launchIntent = context.getPackageManager().getLaunchIntentForPackage(context.getPackageName());
        if (launchIntent != null) context.startActivity(launchIntent);
    }
}
