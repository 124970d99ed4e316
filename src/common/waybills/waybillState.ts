import { funcCarColor } from '../trucks/carColor'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import { WAYBILL_STATE_NAMES } from '@/config/vocabulary/waybills'
import type { CarState, GnssPosition } from '@/store/records/car'
import type { WaybillInfo, WaybillState } from '@/store/records/waybill'
import { IsoDateUtil } from '@/util/isoDateUtil'

/** Maps the states of a running waybill to the state of its truck. In all other waybill states, the truck is idle. */
const CAR_STATES: Partial<Record<WaybillState, CarState>> = {
  ptds_waiting: 'scst_queuing',
  ptds_producing: 'scst_loading',
  ptds_delivering: 'scst_delivering',
  ptds_delaying: 'scst_waiting',
  ptds_unloading: 'scst_unloading',
  ptds_returning: 'scst_returning',
}

/** Returns the color of the waybill's truck. Takes the arguments of `funcCarColor`, but waybills have no pause. */
export function funcWaybillColor(
  surplusVolume: number | undefined,
  state: WaybillState,
  _pause: unknown,
  position: Pick<GnssPosition, 'dateTime'> | undefined,
): string {
  return funcCarColor(surplusVolume, CAR_STATES[state] ?? 'scst_in', undefined, position)
}

/** Returns the two most important times for the waybill's state. The second may be the minutes until the arrival. */
export function funcGetTimeByState(waybill: WaybillInfo): [string, string | number | null] {
  const { createTime, startProductionTime, endProductionTime, arriveTime, startUnloadTime, endUnloadTime } = waybill
  const arrival = waybill.taskDetailCompute?.estimatedArrivalTime
  const times: Record<WaybillState, [string?, (string | number)?]> = {
    ptds_waiting: [createTime, startProductionTime],
    ptds_producing: [createTime, startProductionTime],
    ptds_delivering: [endProductionTime, arrival],
    // Nothing has happened since the arrival.
    ptds_delaying: [arriveTime, arriveTime],
    ptds_unloading: [arriveTime, startUnloadTime],
    ptds_returning: [endUnloadTime, arrival],
    ptds_completed: [endProductionTime, waybill.backTime],
    ptds_cancelled: [endProductionTime, waybill.updateTime],
  }
  const [first, second] = (waybill.state && times[waybill.state]) || []
  return [IsoDateUtil.time2LocalTime(first), minutesOrTime(second)]
}

/** Returns null if the value is missing or 0. */
function minutesOrTime(value: string | number | undefined): string | number | null {
  if (!value) return null
  return isMinutes(value) ? value : IsoDateUtil.time2LocalTime(typeof value === 'string' ? value : new Date(value))
}

/** Servers send the arrival as a time or as minutes, sometimes as text. */
function isMinutes(value: string | number): boolean {
  return Number(value) < 10_000
}

/** Returns the most relevant time for the waybill's state, or the minutes until the arrival. Empty if unknown or 0. */
export function relevantTime(waybill: WaybillInfo): { text: string; minutes?: number } {
  const [, time] = funcGetTimeByState(waybill)
  if (!time) return { text: '' }
  return isMinutes(time) ? { text: `${time}分钟`, minutes: Number(time) } : { text: String(time) }
}

/** Returns the volume sent, or a dash if the server has left it out. */
export function sentVolume({ totalVolume }: Pick<WaybillInfo, 'totalVolume'>): string {
  return `${totalVolume ?? '–'}方`
}

/**
 * Returns whether the signed volume differs from the volume sent or is missing. False before the delivery, or if the
 * volume sent is unknown.
 */
export function hasVolumeDifference({ state, totalVolume, signVolume }: WaybillInfo): boolean {
  return isDelivered(state) && totalVolume !== undefined && Number(totalVolume) !== Number(signVolume)
}

export function isDelivered(state: WaybillInfo['state']): boolean {
  return state === 'ptds_completed' || state === 'ptds_returning'
}

/** Returns what the site has signed for, such as "已签收10方"; empty if nobody has signed yet. */
export function getSignatureText({ signVolume = 0, returnOp }: Pick<WaybillInfo, 'signVolume' | 'returnOp'>): string {
  return signVolume || returnOp ? `已签收${signVolume}方` : ''
}

/** Returns the state's name. For a delivered load, customers see whether it was signed for in full. */
export function getWaybillStateDispName(waybill: WaybillInfo, role: RoleGroupName | undefined): string {
  const { state } = waybill
  if (role === 'customer' && isDelivered(state)) return hasVolumeDifference(waybill) ? '异常签收' : '已签收'
  return state && (WAYBILL_STATE_NAMES[state] ?? '其他')
}
