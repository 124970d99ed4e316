import { funcGetTimeByState } from '@/flow/steps/waybill'
import type { WaybillInfo } from '@/store/records/waybill'

/** The time that counts in the waybill's state: the minutes left or a time of day; empty when unknown. */
export function currentTime(waybill: WaybillInfo): { text: string; isMinutes: boolean } {
  const [, time] = funcGetTimeByState(waybill)
  if (!time) return { text: '', isMinutes: false }
  const isMinutes = String(time).length < 5
  return { text: `${time}${isMinutes ? '分钟' : ''}`, isMinutes }
}
