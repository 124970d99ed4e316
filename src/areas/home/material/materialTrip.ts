import type { MaterialQueue, MaterialReceipt } from '@/store/records/materialReceipt'
import { DateUtil } from '@/util/dateUtil'
import { kilometres } from '@/util/values'

export function formatTonnes(kilograms = 0): string {
  return (kilograms / 1000).toFixed(2)
}

/** Number of trucks that wait at the plant, for the weighbridge or to unload. */
function countQueue({ dischargeQueue = {}, driverQueue = [] }: MaterialQueue): number {
  return Object.values(dischargeQueue).flatMap((plates = []) => plates).length + driverQueue.length
}

export function formatTime(milliseconds = 0): string {
  return String(DateUtil.timestamp2LocalHourMinute(milliseconds / 1000) || '')
}

/** Texts of a delivery that is on its way to the plant. */
export function transitFields(receipt: MaterialReceipt, distance: number | undefined, queue?: MaterialQueue) {
  return {
    departure: formatTime(receipt.deliveryTime),
    estimatedArrival: formatTime(receipt.estimatedArrivalTime),
    distance: kilometres(distance),
    queue: queue ? `${countQueue(queue)}辆车等待卸料` : '',
  }
}
export const TRANSIT_TITLES = {
  departure: '出厂时间',
  estimatedArrival: '预计到达',
  distance: '剩余距离',
  queue: '目的地车况',
}

/**
 * Weights of the full and the empty truck. The fields that begin with "mixer" come from the plant's weighbridge, the
 * others from the supplier's.
 */
export function weightFields(receipt: MaterialReceipt) {
  const weight = (kilograms?: number) => `${formatTonnes(kilograms)}吨`
  return {
    gross: weight(receipt.grossWeight),
    mixerGross: weight(receipt.mixerGrossWeight),
    tare: weight(receipt.tareWeight),
    mixerTare: weight(receipt.mixerTareWeight),
    mixerNet: weight(receipt.mixerNetWeight),
  }
}
/** Weights that are known before the truck unloads. The supplier has also weighed it empty. */
export const FULL_TITLES = { gross: '出厂毛重', mixerGross: '过磅毛重', tare: '出厂皮重' }
/** Weights that are known after the truck has unloaded. */
export const EMPTY_TITLES = { mixerTare: '过磅皮重', mixerNet: '过磅净重' }
