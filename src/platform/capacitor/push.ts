import type { Push, PushMessage, PushNotification } from '../types'
import { LocalNotifications, PushService, type PushNotice } from './plugins'

/** Messages that came before anybody took them. */
const waiting: PushMessage[] = []
let takeMessage: (message: PushMessage) => void = (message) => waiting.push(message)
let takeNotification: (notification: PushNotification) => void = () => undefined
let takeOpened = takeNotification
let listening: Promise<unknown> | undefined

/** The service takes nothing before it has started, and callers do not wait for that. */
let started: Promise<void> | undefined

export function phonePush(isAndroid: boolean): Push {
  async function start(debug: boolean): Promise<void> {
    listening ??= Promise.all([
      PushService.addListener('notificationReceived', receive),
      PushService.addListener('notificationOpened', (notice) => takeOpened(notificationOf(notice))),
    ])
    await listening
    await PushService.startJPush()
    if (!isAndroid) return
    await PushService.setDebugMode({ debugMode: debug })
    // Asked once more, a phone that has agreed never answers.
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
      // A sign-in that ran out while the app was closed ends before anybody has started the service.
      await (started ??= start(false))
      await PushService.deleteAlias(call)
    },
    async cleanTags() {
      await (started ??= start(false))
      await PushService.cleanTags()
    },
    clearNotifications: () => LocalNotifications.removeAllDeliveredNotifications(),

    onMessage(handler) {
      takeMessage = handler
      waiting.splice(0).forEach(handler)
    },
    onNotification: (handler) => void (takeNotification = handler),
    onNotificationOpened: (handler) => void (takeOpened = handler),
  }
}

/** Only a notification has a number of its own on the phone's screen, or the system's own part. */
function receive(notice: PushNotice): void {
  const extras = notice.rawData?.extra ?? {}
  if ('notificationId' in extras || 'aps' in extras) takeNotification(notificationOf(notice))
  else takeMessage({ message: notice.content ?? '', extras })
}

function notificationOf({ title, content, rawData }: PushNotice): PushNotification {
  return { title, content, extras: rawData?.extra }
}
