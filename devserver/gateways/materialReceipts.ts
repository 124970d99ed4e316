import { matches } from '../query'
import { GatewayError, text, type Route, type SignedInCall } from '../route'
import { cancelReceipt, createReceipt, OPEN_RECEIPT_STATES, setReceiptState } from '../world/logic/materialReceipts'
import { checkTicket, ticketDictionary } from '../world/logic/tickets'
import type { MaterialReceipt } from '../world/plantTypes'
import { materialTrucks } from '../world/seed/materials'
import { requireRecord, getPlantRecords } from './plantRecords'
import { pageOf, pqeService } from './pqe'

const DELIVERED = ['mrs_unloading', 'mrs_back', 'mrs_completed']

const SECOND = 1000

/** Deliveries of raw material. */
export const materialReceipts: Route[] = [
  pqeService('PQE_MATERIAL_RECEIPT_SUMMARY_URL', (call) => {
    const delivered = filterReceipts(call).filter(({ state }) => DELIVERED.includes(state))
    const totalNetWeight = delivered.reduce((sum, { netWeight }) => sum + netWeight, 0)
    return { totalCount: delivered.length, totalNetWeight }
  }),
  pqeService('PQE_MATERIAL_RECEIPT_LIST_URL', (call) => pageOf(filterReceipts(call, SECOND).reverse(), call.body)),
  pqeService('PQE_MATERIAL_RECEIPT_INFO_URL', (call) => ({ receipt: receiptOf(call) })),
  pqeService('PQE_MATERIAL_RECEIPT_DICTIONARY', () => ticketDictionary),
  pqeService('PQE_CHECK_MATERIAL_RECEIPT_URL', (call) => {
    const truck = materialTrucks.find(({ driverMobile }) => driverMobile === call.body.driver)
    if (!truck) throw new GatewayError('司机未绑定车辆')
    return checkTicket(call.body.orderSend as Record<string, string>, truck.sid)
  }),
  pqeService('PQE_CREATE_MATERIAL_RECEIPT', (call) => {
    createReceipt(call.world, call.session.tid, call.user, call.body)
    return undefined
  }),
  pqeService('PQE_MODIFY_MATERIAL_RECEIPT_STATE', (call) => {
    setReceiptState(call.world, receiptOf(call), call.body.state)
    return undefined
  }),
  pqeService('PQE_CANCEL_MATERIAL_RECEIPT', (call) => {
    cancelReceipt(call.world, receiptOf(call))
    return undefined
  }),
  pqeService('PQE_PURCHASE_QUEUE', (call) => {
    const receipts = getPlantRecords(call, call.world.receipts)
    const stores = [...new Set(receipts.flatMap(({ inventoryName }) => inventoryName ?? []))]
    const unloading = receipts.filter(({ state }) => state === 'mrs_unloading')
    // Like some real services, returns null in place of an empty list.
    const platesAt = (store: string) => {
      const trucks = unloading.filter(({ inventoryName }) => inventoryName === store)
      return trucks.length ? trucks.map(({ plateNumber }) => plateNumber) : null
    }
    return {
      dischargeQueue: Object.fromEntries(stores.map((store) => [store, platesAt(store)])),
      driverQueue: receipts
        .filter(({ state }) => state === 'mrs_waiting')
        .map(({ plateNumber, driverName, updateTime }) => ({ plateNumber, driverName, updateTime })),
    }
  }),
  pqeService('PQE_QUERY_PURCHASE_URL', (call) => {
    const truck = materialTrucks.find(({ sid }) => sid === call.body.car)
    const openReceipts = getPlantRecords(call, call.world.receipts).filter(
      ({ plateNumber, state }) => plateNumber === truck?.plateNumber && OPEN_RECEIPT_STATES.includes(state),
    )
    return pageOf(openReceipts, {})
  }),
]

/** Filters receipts by driver, state and time. `unit` is the service's time unit in milliseconds. */
function filterReceipts(call: SignedInCall, unit = 1): MaterialReceipt[] {
  const { driverMobile, state, startTime, endTime } = call.body
  return getPlantRecords(call, call.world.receipts).filter(
    (receipt) =>
      matches(receipt, { ...(driverMobile ? { driverMobile } : {}), ...(state ? { state } : {}) }) &&
      (!startTime || receipt.createTime >= Number(startTime) * unit) &&
      (!endTime || receipt.createTime < Number(endTime) * unit),
  )
}

function receiptOf(call: SignedInCall): MaterialReceipt {
  return requireRecord(call, call.world.receipts, { id: text(call.body.sid), refusal: '货单不存在' })
}
