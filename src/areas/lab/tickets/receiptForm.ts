import type { MaterialReceiptBody, TicketCheck } from '@/store/records/materialReceipt'

/** Weights in tonnes as entered; empty if unknown. */
interface Weights {
  grossWeight: string
  tareWeight: string
  netWeight: string
}

export interface ReceiptForm extends Weights {
  supplier: string
  customer: string
  batchNumber: string
  deliveryNo: string
  car: string
  transportation: string
  material: string
  /** In the plant's time zone, for example 2024-05-20T10:00. */
  deliveryTime: string
}

/** All plants are in the same time zone. */
const PLANT_TIME_ZONE = { hours: 8, name: '+08:00' }

export function plantTime(): string {
  return new Date(Date.now() + PLANT_TIME_ZONE.hours * 3_600_000).toISOString().slice(0, 16)
}

/** Highest possible weight, in tonnes. */
const MAX_WEIGHT_TONNES = 200

/** Speed of trucks that report none, in kilometres per hour. */
const DEFAULT_SPEED_KMH = 20

/** Returns the weights on a ticket and calculates a missing one. All are empty if they contradict each other. */
export function weightsOf({ grossWeight, tareWeight, netWeight }: TicketCheck): Weights {
  const [gross = 0, tare = 0, net = 0] = [grossWeight, tareWeight, netWeight].map((weight) => tonnes(weight ?? 0))
  if (!gross && tare && net) return texts(tare + net, tare, net)
  if (gross && !tare && net) return gross > net ? texts(gross, gross - net, net) : texts()
  if (gross && tare && !net) return gross > tare ? texts(gross, tare, gross - tare) : texts()
  return texts(gross, tare, net)
}

function tonnes(kilograms: number): number {
  return Number((kilograms / 1000).toFixed(2))
}

function texts(...[gross, tare, net]: number[]): Weights {
  const text = (weight?: number) => (weight ? weight.toFixed(2) : '')
  return { grossWeight: text(gross), tareWeight: text(tare), netWeight: text(net) }
}

/** Returns the net weight for the current gross weight, or undefined if one of the other weights is missing. */
export function getNetWeight({ grossWeight, tareWeight }: Weights): number | undefined {
  return grossWeight && tareWeight ? Number(grossWeight) - Number(tareWeight) : undefined
}

interface Offer {
  options: { value: string; name: string }[]
  chosen: string
}

/**
 * Puts the likeliest option first and selects it: the recognised one, the only one, or that of the last receipt. It
 * never selects something that is not among the options.
 */
export function offerOf<T extends { sid: string }>(
  entries: readonly T[] = [],
  nameOf: (entry: T) => string | undefined,
  match: TicketCheck['car'],
  kept: string | null,
): Offer {
  const isKnown = match?.sid && match.sign !== '未识别'
  const wanted = isKnown ? match.sid : entries.length === 1 ? entries[0]?.sid : kept
  const chosen = entries.find(({ sid }) => sid === wanted)
  const sorted = chosen ? [chosen, ...entries.filter((entry) => entry !== chosen)] : entries
  return {
    options: sorted.map((entry) => ({ value: entry.sid, name: nameOf(entry) || '未命名' })),
    chosen: chosen?.sid ?? '',
  }
}

/** Returns the message for the first error in the form. */
export function getFormError(form: ReceiptForm, driver: string | undefined): string | undefined {
  const { car, material, supplier, transportation, customer, netWeight, deliveryTime } = form
  const needed = [car, material, supplier, transportation, driver, customer, netWeight, deliveryTime]
  if (!needed.every(Boolean)) return '请填写完整'
  const [gross, tare, net] = [form.grossWeight, form.tareWeight, form.netWeight].map(Number)
  const isWrong = (weight = 0) => !(weight >= 0 && weight <= MAX_WEIGHT_TONNES)
  if (isWrong(tare)) return '车辆皮重输入有误'
  if (isWrong(gross)) return '车辆毛重输入有误'
  if (isWrong(net)) return '货物净重输入有误'
  const load = getNetWeight(form)
  if (load !== undefined && Math.abs(load - (net ?? 0)) > 0.000001) return '车辆毛重不等于车辆皮重与货物净重之和,请确认'
  return undefined
}

interface Trip {
  /** Kilometres to the plant; 0 when unknown. */
  distance: number
  /** In kilometres per hour. */
  speed: number
}

/** Returns the receipt in the format of the service, with weights in kilograms and times in milliseconds. */
export function receiptBody(
  form: ReceiptForm,
  driver: string,
  receipt: string,
  { distance, speed }: Trip,
): MaterialReceiptBody {
  const kilograms = (weight: string) => Math.round(Number(weight) * 1000)
  const deliveryTime = new Date(form.deliveryTime + PLANT_TIME_ZONE.name).getTime()
  return {
    batchNumber: form.batchNumber,
    deliveryNo: form.deliveryNo,
    carSid: form.car,
    driver,
    deliveryTime,
    materialSid: form.material,
    supplierVendorSid: form.supplier,
    transportationVendorSid: form.transportation,
    grossWeight: kilograms(form.grossWeight),
    tareWeight: kilograms(form.tareWeight),
    netWeight: kilograms(form.netWeight),
    distance,
    estimatedArrivalTime: Math.round(deliveryTime + (distance / (speed || DEFAULT_SPEED_KMH)) * 3_600_000),
    receipt,
    remark: '',
  }
}
