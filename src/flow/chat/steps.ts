import { EditionFlags } from '@/config/editions'
import { ChatConnection } from '@/platform/chat/client'
import { DebugLog } from '@/util/debugLog'
import { step } from '../parts/skeleton'

/** Only these editions have a chat server. */
const hasChat = () => EditionFlags.isTest || EditionFlags.isDev

export const funcInitTinode = step({
  asks: false,
  reports: false,
  onFailure: 'end',
  async act(root) {
    if (!hasChat()) return
    const { joinChat } = await import('./connection')
    await joinChat(root)
  },
})

export const funcLogoutTinode = step({
  asks: false,
  reports: false,
  onFailure: 'carryOn',
  act() {
    if (!hasChat()) return
    DebugLog.log('退出tinode')
    ChatConnection.leave?.()
  },
})
