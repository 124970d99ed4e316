import { hasChat } from '@/config/editions'
import { ChatConnection } from '@/platform/chat/client'
import { DebugLog } from '@/util/debugLog'
import { step } from '../parts/skeleton'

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
