import type { Contact } from '@/common/sheets/contacts'
import type { Waybill, WaybillState } from '@/store/records/waybill'

const STEPS: Partial<Record<WaybillState, number>> = {
  ptds_producing: 1,
  ptds_delivering: 2,
  ptds_delaying: 3,
  ptds_unloading: 3,
}
const AWAY_STATES: readonly WaybillState[] = ['ptds_delivering', 'ptds_delaying', 'ptds_unloading']

/** Returns the steps of a delivery up to its arrival at the site, and whether the truck has reached them. */
export function tripSteps({ state, totalVolume }: Waybill): { title: string; reached: boolean }[] {
  const step = STEPS[state] ?? 0
  const volume = totalVolume === undefined ? '' : `,${totalVolume}方`
  return [`${step ? '开始生产' : '排队中'}${volume}`, '出厂', '到达'].map((title, index) => ({
    title,
    reached: step > index,
  }))
}

/** Returns the driver's contact while the truck is on its way to the site or there, otherwise an empty list. */
export function driverContacts({ state, driverName = '', driverMobileNo }: Waybill): Contact[] {
  return AWAY_STATES.includes(state) ? [{ name: driverName, role: '司机', mobileNo: driverMobileNo }] : []
}
