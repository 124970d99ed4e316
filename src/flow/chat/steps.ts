import { hasChat } from '@/config/editions'
import { ChatConnection } from '@/platform/chat/client'
import { AppBus } from '@/store/appBus'
import { DebugLog } from '@/util/debugLog'
import { callNextFunc } from '../engine'
import { step } from '../parts/step'
import type { Flow } from '../types'

const joinChat = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'end',
  async run(root) {
    if (!hasChat()) return
    const connection = await import('./connection')
    await connection.joinChat(root)
  },
})

/** Signs in to the chat. A flow does not wait for it. */
export function funcInitTinode(root = AppBus.vm, flow?: Flow): Promise<void> {
  const joining = joinChat(root)
  if (!flow) return joining
  joining.catch(() => undefined)
  return callNextFunc(root, flow)
}

export const funcLogoutTinode = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'continue',
  run() {
    if (!hasChat()) return
    DebugLog.log('退出tinode')
    ChatConnection.leave?.()
  },
})
