import type { Push, PushMessage, PushNotification } from '../types'
import { LocalNotifications, PushService, type PushNotice } from './plugins'

/** Messages that arrived before a handler was set. */
const queuedMessages: PushMessage[] = []
let handleMessage: (message: PushMessage) => void = (message) => queuedMessages.push(message)
let handleNotification: (notification: PushNotification) => void = () => undefined
let handleOpened = handleNotification
let listeners: Promise<unknown> | undefined

/** Resolves when the push service has started. The methods wait for it, because callers don't wait for `init`. */
let started: Promise<void> | undefined

export function phonePush(isAndroid: boolean): Push {
  async function start(debug: boolean): Promise<void> {
    listeners ??= Promise.all([
      PushService.addListener('notificationReceived', receive),
      PushService.addListener('notificationOpened', (notice) => handleOpened(toNotification(notice))),
    ])
    await listeners
    await PushService.startJPush()
    if (!isAndroid) return
    await PushService.setDebugMode({ debugMode: debug })
    // If the permission is already granted, a second request never settles.
    const { permission } = await PushService.checkPermissions()
    if (permission !== 'granted') void PushService.requestPermissions().catch(() => undefined)
  }

  return {
    init: ({ debug }) => (started = start(debug)),

    async registrationId() {
      await started
      return (await PushService.getRegistrationID()).registrationId
    },
    async setAlias(alias) {
      await started
      await PushService.setAlias(alias)
    },
    async setTags({ tags }) {
      await started
      await (isAndroid ? PushService.setTags({ tags }) : PushService.addTags({ tags }))
    },
    async deleteAlias(call) {
      // If the session expired while the app was closed, this runs before `init`.
      await (started ??= start(false))
      await PushService.deleteAlias(call)
    },
    async cleanTags() {
      await (started ??= start(false))
      await PushService.cleanTags()
    },
    clearNotifications: () => LocalNotifications.removeAllDeliveredNotifications(),

    onMessage(handler) {
      handleMessage = handler
      queuedMessages.splice(0).forEach(handler)
    },
    onNotification: (handler) => void (handleNotification = handler),
    onNotificationOpened: (handler) => void (handleOpened = handler),
  }
}

/** Distinguishes notifications from messages. Only notifications have an id on Android, or the field `aps` on iOS. */
function receive(notice: PushNotice): void {
  const extras = notice.rawData?.extra ?? {}
  if ('notificationId' in extras || 'aps' in extras) handleNotification(toNotification(notice))
  else handleMessage({ message: notice.content ?? '', extras })
}

function toNotification({ title, content, rawData }: PushNotice): PushNotification {
  return { title, content, extras: rawData?.extra }
}
