import { WAYBILL_STATE_NAMES } from '@/config/vocabulary/waybills'
import { AppBus } from '@/store/appBus'
import type { CarState, GnssPosition } from '@/store/records/car'
import type { WaybillInfo, WaybillState } from '@/store/records/waybill'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { funcCarColor } from './car'
import { step } from './skeleton'

/** Loads the current waybill and points at its order and project, which the next steps load. */
export const funcFetchWaybillInfo = step({
  onFailure: 'end',
  async act(root) {
    const { data: waybill } = await root.fetchWaybillInfo({ id: root.getWaybillOID() })
    root.setOrderOID(waybill)
    root.setProjectOID(waybill)
  },
})

/** Brings the current waybill's row of the list up to date. */
export const funcRefreshWaybillByOID = step({
  asks: false,
  onFailure: 'end',
  act: (root) => root.refreshWaybillByOID({ id: root.getWaybillOID() }),
})

/** What the truck does while its waybill is in a state; the others leave it idle. */
const carStates: Partial<Record<WaybillState, CarState>> = {
  ptds_waiting: 'scst_queuing',
  ptds_producing: 'scst_loading',
  ptds_delivering: 'scst_delivering',
  ptds_delaying: 'scst_waiting',
  ptds_unloading: 'scst_unloading',
  ptds_returning: 'scst_returning',
}

/** How a waybill is painted: like its truck. It takes the same arguments, though a waybill has no pause. */
export function funcWaybillColor(
  surplusVolume: number | undefined,
  state: WaybillState,
  _pause: unknown,
  position: Pick<GnssPosition, 'dateTime'> | null | undefined,
): string {
  return funcCarColor(surplusVolume, carStates[state] ?? 'scst_in', undefined, position)
}

/** The two times that tell most in the waybill's state; the second may be the minutes that are left. */
export function funcGetTimeByState(waybill: WaybillInfo): [string, string | number | null] {
  const { createTime, startProductionTime, endProductionTime, arriveTime, startUnloadTime, endUnloadTime } = waybill
  const arrival = waybill.taskDetailCompute?.estimatedArrivalTime
  const times: Record<WaybillState, [string?, (string | number)?]> = {
    ptds_waiting: [createTime, startProductionTime],
    ptds_producing: [createTime, startProductionTime],
    ptds_delivering: [endProductionTime, arrival],
    ptds_delaying: [arriveTime, arriveTime],
    ptds_unloading: [arriveTime, startUnloadTime],
    ptds_returning: [endUnloadTime, arrival],
    ptds_completed: [endProductionTime, waybill.backTime],
    ptds_cancelled: [endProductionTime, waybill.updateTime],
  }
  const [first, second] = waybill.state ? times[waybill.state] : []
  return [IsoDateUtil.time2LocalTime(first), minutesOrTime(second)]
}

function minutesOrTime(value: string | number | undefined): string | number | null {
  if (!value) return null
  const isMinutes = typeof value === 'number' ? value < 10_000 : value.length < 5
  return isMinutes ? value : IsoDateUtil.time2LocalTime(new Date(value))
}

/** The state's name; a customer reads of a delivered load whether it was signed for in full. */
export function getWaybillStateDispName({ state, totalVolume, signVolume }: WaybillInfo): string {
  const delivered = state === 'ptds_completed' || state === 'ptds_returning'
  if (delivered && AppBus.vm.getUserRoleGroup()?.name === 'customer') {
    return Number(totalVolume) === Number(signVolume) ? '已签收' : '异常签收'
  }
  return state && WAYBILL_STATE_NAMES[state]
}
