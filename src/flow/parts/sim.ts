import { platform } from '@/platform'
import { getPermission } from '@/platform/permission'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'

/** Shows the SIM card's data if the user grants the permission. Not used by any screen. */
export async function funcReadSIM(): Promise<void> {
  if (await getPermission('phoneState')) await onReadPermissionSuccessCallback()
}

export async function onReadPermissionSuccessCallback(): Promise<void> {
  await platform.sim.read().then(onGetSimInfoSuccessCallback, onGetSimInfoErrorCallback)
}

export function onGetSimInfoSuccessCallback(info: Record<string, unknown>): void {
  showResult('sim卡信息读取成功：', JSON.stringify(info))
}

export function onGetSimInfoErrorCallback(error: unknown): void {
  showResult('sim卡信息读取失败：', error instanceof Error ? error.message : JSON.stringify(error))
}

/** The card's numbers are shown to the user but must not be logged. */
function showResult(title: string, message: string): void {
  DebugLog.log(title)
  showAlert({ title, message })
}
