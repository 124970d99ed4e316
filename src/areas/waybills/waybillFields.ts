import { WAYBILL_FIELD_TITLES } from '@/config/vocabulary/waybills'
import { funcGetPourTypeDispName } from '@/common/orders/pourWays'
import { getSignatureText, relevantTime, funcGetTimeByState, sentVolume } from '@/common/waybills/waybillState'
import type { Order } from '@/store/records/order'
import type { Waybill } from '@/store/records/waybill'
import { kilometres } from '@/util/values'

/** The plant's settings for the page of a waybill, with their defaults. */
export const WAYBILL_SETTINGS = {
  'dry-mortar-enabled': false,
  'wet-pump-water-enabled': false,
  'app-customer-waybill-show-qrcode': false,
}
export type WaybillSettings = Partial<typeof WAYBILL_SETTINGS>

/** Returns the titles of the rows: those for the waybill's state, and those that every state has. */
export function waybillTitles({ state }: Pick<Waybill, 'state'>) {
  return {
    car: '车辆编号',
    ...WAYBILL_FIELD_TITLES[state],
    mixerName: '楼号',
    signedVolume: '签收方量',
    deliveryDistance: '运送距离',
    remark: '备注',
  }
}

/** Returns the texts of the rows. null hides a row, and an empty text is shown as a dash. */
export function waybillFields(
  waybill: Waybill,
  order: Pick<Order, 'points'> | undefined,
  settings: WaybillSettings,
  isCustomer: boolean,
) {
  const { state, carNo, carPlateNumber, pourWay = '', signVolume, pumpCarNo, pumpmanName } = waybill
  const isDelivered = state === 'ptds_returning' || state === 'ptds_completed'
  const distance = distanceText(waybill.distance)
  return {
    ...waybill,
    car: [carNo, carPlateNumber].filter(Boolean).join(' - '),
    points: order ? (order.points ?? '') : '…',
    pourWay: pourWay && funcGetPourTypeDispName(pourWay),
    pumpInfoDisp: pourWay === 'ptpw_pumping' ? [pumpCarNo, pumpCarNo && pumpmanName].filter(Boolean).join(' + ') : null,
    totalVolumeDisp: volumeText(waybill, settings),
    // The two most important times for the waybill's state. `WAYBILL_FIELD_TITLES` has their titles.
    showTime1: funcGetTimeByState(waybill)[0],
    showTime2: relevantTime(waybill).text,
    distance,
    distanceLeft: distanceText(waybill.taskDetailCompute?.distanceLeft),
    signedVolume: isDelivered || getSignatureText(waybill) ? `${signVolume ?? 0}方` : null,
    deliveryDistance: isDelivered && !isCustomer ? distance : null,
    remark: waybill.remark || '无',
  }
}

/** Returns the volume with its components, such as "10方(混凝土9方+ 砂浆1方）". */
function volumeText(waybill: Waybill, settings: WaybillSettings): string {
  const { totalVolume, concreteTotalVolume = 0, mortarTotalVolume, dryMortarVolume, waterVolume } = waybill
  const parts = [
    concreteTotalVolume > 0 && `混凝土${concreteTotalVolume}方`,
    mortarTotalVolume && `+ 砂浆${mortarTotalVolume}方`,
    settings['dry-mortar-enabled'] && dryMortarVolume && ` + 干粉砂浆${dryMortarVolume}方`,
    settings['wet-pump-water-enabled'] && waterVolume && ` + 润泵水${waterVolume}方`,
  ].filter(Boolean)
  return sentVolume(waybill) + (totalVolume && parts.length ? `(${parts.join('')}）` : '')
}

function distanceText(distance: number | undefined): string {
  return distance ? kilometres(distance) : ''
}

/** Returns the reason why a waybill was cancelled or, with `showsReturnReason`, why it was not fully signed for. */
export function reasonText(waybill: Waybill, showsReturnReason: boolean): string {
  if (waybill.state === 'ptds_cancelled') {
    return `取消原因:${formatReason(waybill.cancelReason, waybill.cancelResponsibleParty, waybill.cancelRemark)}`
  }
  if (!showsReturnReason) return ''
  return `异常签收，原因:${formatReason(waybill.returnReason, waybill.returnResponsibleParty, waybill.returnRemark)}`
}

function formatReason(text: string | undefined, party: string | undefined, remark: string | undefined): string {
  return `${text || '未填写'}${party ? `(${party})` : ''}${remark ? `, ${remark}` : ''}`
}
