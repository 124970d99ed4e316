import type { TicketCheck, TicketDictionary } from '@/store/records/materialReceipt'
import { materials, materialTrucks } from '../seed/materials'

/** Labels that suppliers print on their delivery tickets. */
export const ticketDictionary: TicketDictionary = {
  dictionary: {
    title: { key: '送货单' },
    number: { key: '单号' },
    batch: { key: '批号' },
    customer: { key: '收货单位' },
    car: { key: '车牌' },
    variety: { key: '品名' },
  },
  tare: { tare: { key: '皮重' } },
  net: { net: { key: '净重' } },
  gross: { gross: { key: '毛重' } },
}

const UNKNOWN = { sid: '', sign: '未识别' }
const carriers = [
  { sid: 'carrier1', name: '云石物流' },
  { sid: 'carrier2', name: '诸暨运输队' },
]
const suppliers = [...new Set(materials.map(({ supplier }) => supplier))].map((name) => ({ sid: name, name }))

/**
 * Finds the plant's records for the supplier, material and truck on a ticket. `truck` is the id of the driver's truck,
 * for tickets without a known plate number.
 */
export function checkTicket(ticket: Readonly<Record<string, string>>, truck: string): TicketCheck {
  const toKilograms = (tonnes = '') => Math.round((Number.parseFloat(tonnes) || 0) * 1000)
  const identify = <T extends { sid: string }>(rows: readonly T[], nameOf: (row: T) => string, text = '') => {
    const sid = rows.find((row) => text && (text.includes(nameOf(row)) || nameOf(row).includes(text)))?.sid
    return sid ? { sid, sign: '已识别' } : UNKNOWN
  }
  const getName = ({ name }: { name: string }) => name
  const materialList = materials.map(({ sid, name }) => ({ sid, name }))
  const carList = materialTrucks.map(({ sid, plateNumber }) => ({ sid, plateNumber }))
  const car = identify(carList, ({ plateNumber }) => plateNumber, ticket.car)
  return {
    customer: ticket.customer ?? '湘湖混凝土有限公司',
    batchNumber: ticket.batch ?? '',
    deliveryNo: ticket.number ?? '',
    grossWeight: toKilograms(ticket.gross),
    tareWeight: toKilograms(ticket.tare),
    netWeight: toKilograms(ticket.net),
    car: car.sid ? car : { sid: truck, sign: '已识别' },
    material: identify(materialList, getName, ticket.variety),
    // The title contains the supplier's name, such as "云石建材供应站送货单".
    supplier: identify(suppliers, getName, ticket.title),
    transportation: UNKNOWN,
    carList,
    materialList,
    supplierList: suppliers,
    transportationList: carriers,
  }
}
