import { EditionFlags } from '@/config/editions'
import { platform } from '@/platform'
import { AppBus, type AppVm } from '@/store/appBus'
import { DebugLog } from '@/util/debugLog'
import { funcInitTinode } from '../chat/steps'
import { callNextFunc } from '../engine'
import type { Flow } from '../types'
import { step } from '../parts/step'
import { speakText } from '../parts/speech'

/** Updates the number of unread messages. In a flow, the next step starts without waiting for the response. */
export function funcFetchMsgForBoxBadge(root = AppBus.vm, flow?: Flow, speaks = false): Promise<void> {
  const refresh = step({
    needsInput: false,
    returnsResult: false,
    onFailure: 'continue',
    run: () => updateUnreadCount(root, speaks),
  })
  if (!flow) return refresh(root)
  void refresh(root).catch(() => undefined)
  return callNextFunc(root, flow)
}

/** Updates the number of unread messages. With `speaks`, announces new ones aloud. Rejects if the request fails. */
export async function updateUnreadCount(root = AppBus.vm, speaks = false): Promise<void> {
  // A push message or a poll may still arrive after the user has signed out.
  if (!root.getUserToken()) return
  if (!hasMessageBox(root)) return setMessageBoxBadge(root)
  const previousCount = root.getMessageUnreadNum()
  const data = { sort: '-createTime', skip: 0, limit: 1, filter: { state: ['ptms_new'] } }
  await root.fetchMsgForBadge({ id: root.getUserId(), data })
  if (speaks && root.getMessageUnreadNum() > previousCount) {
    void speakText({ token: root.getTTSToken(), text: '您有新消息, 请在消息页面查看' })
  }
  void updateBadge(root)
}

/**
 * Updates the badge. In debug mode, it then reloads the chats, which may take longer. If the connection to the chat server
 * was lost, this connects again. Callers don't wait for it.
 */
async function updateBadge(root: AppVm): Promise<void> {
  setMessageBoxBadge(root)
  if (!DebugLog.isDebugMode()) return
  await funcInitTinode(root)
  await root.fetchTopicList2().catch(() => undefined)
  setMessageBoxBadge(root)
}

/** Shows the number of unread messages and chats on the message button and on the app's icon. */
export function setMessageBoxBadge(root = AppBus.vm): void {
  const unreadChats = root.getTopicList().reduce((sum, { unread = 0 }) => sum + unread, 0)
  const total = hasMessageBox(root) ? root.getMessageUnreadNum() + unreadChats : 0
  root.setMessageTips({ value: total })
  if (platform.device.platform !== 'browser') void platform.iconBadge.set(total).catch(DebugLog.log)
}

/** Some editions and roles have no page for messages. */
function hasMessageBox(root: AppVm): boolean {
  return EditionFlags.group === 'default' && root.getBottomNavButtons().some(({ name }) => name === '消息')
}
