import type { MaterialReceipt } from '@/store/records/materialReceipt'
import { timeText } from '@/util/dateUtil'
import { keepTwoDecimal } from '@/util/values'

type Fields = Record<string, unknown>

/** Returns the texts of a card. Drivers don't see their own name. */
export function cardFields(receipt: MaterialReceipt, isDriver: boolean): Fields {
  const { updateTime = 0, estimatedArrivalTime = 0, deliveryTime = 0 } = receipt
  return {
    driverName: isDriver ? null : receipt.driverName,
    inventoryName: receipt.inventoryName ?? '',
    isWarehousing: receipt.isWarehousing ? '是' : '否',
    netWeight: `${toTonnes(receipt.netWeight).toFixed(2)}吨`,
    mixerNetWeight: `${toTonnes(receipt.mixerNetWeight).toFixed(2)}吨`,
    createTime: timeText(receipt.createTime),
    deliveryTime: timeText(deliveryTime),
    estimatedArrivalTime: timeText(estimatedArrivalTime),
    updateTime: timeText(updateTime),
    // Assumes that the trip back takes as long as the trip to the plant.
    returnTime: timeText(
      updateTime && estimatedArrivalTime && deliveryTime && updateTime + estimatedArrivalTime - deliveryTime,
    ),
  }
}

export function receiptFields(receipt: MaterialReceipt): Fields {
  const weights = ['tareWeight', 'grossWeight', 'netWeight', 'mixerTareWeight', 'mixerGrossWeight', 'mixerNetWeight']
  return {
    ...receipt,
    ...Object.fromEntries(
      weights.map((name) => [name, `${keepTwoDecimal(toTonnes(receipt[name as keyof MaterialReceipt]))}吨`]),
    ),
    inventoryName: receipt.inventoryName ?? '',
    deliveryTime: timeText(receipt.deliveryTime),
    updateTime: timeText(receipt.updateTime),
    distance: `${keepTwoDecimal(receipt.distance ?? 0)}公里`,
  }
}

function toTonnes(kilograms: unknown): number {
  return Number(kilograms ?? 0) / 1000
}
