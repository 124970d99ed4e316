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

/** Returns the current time in the format of the form. */
export function getPlantTime(): string {
  return new Date(Date.now() + PLANT_TIME_ZONE.hours * 3_600_000).toISOString().slice(0, 16)
}

const MAX_WEIGHT_TONNES = 200

/** Assumed speed of trucks that report none. */
const DEFAULT_SPEED_KMH = 20

/** Returns the weights on a ticket. Calculates a missing one, or returns none if the others contradict each other. */
export function weightsOf({ grossWeight, tareWeight, netWeight }: TicketCheck): Weights {
  const [gross = 0, tare = 0, net = 0] = [grossWeight, tareWeight, netWeight].map((weight) => toTonnes(weight ?? 0))
  if (!gross && tare && net) return formatWeights(tare + net, tare, net)
  if (gross && !tare && net) return gross > net ? formatWeights(gross, gross - net, net) : formatWeights()
  if (gross && tare && !net) return gross > tare ? formatWeights(gross, tare, gross - tare) : formatWeights()
  return formatWeights(gross, tare, net)
}

function toTonnes(kilograms: number): number {
  return Number((kilograms / 1000).toFixed(2))
}

function formatWeights(...[gross, tare, net]: number[]): Weights {
  const text = (weight?: number) => (weight ? weight.toFixed(2) : '')
  return { grossWeight: text(gross), tareWeight: text(tare), netWeight: text(net) }
}

/** Returns the difference between gross and tare weight, or undefined if one of them is missing. */
export function getNetWeight({ grossWeight, tareWeight }: Weights): number | undefined {
  return grossWeight && tareWeight ? Number(grossWeight) - Number(tareWeight) : undefined
}

interface Preselection {
  options: { value: string; name: string }[]
  selected: string
  /** Whether the selected option is that of the last receipt, because the ticket's was not recognized. */
  isFromLastReceipt: boolean
}

/**
 * Puts the likeliest option first and selects it: the recognized one, the only one, or that of the last receipt. Selects
 * nothing if it isn't among the options.
 */
export function preselectOption<T extends { sid: string }>(
  entries: readonly T[] = [],
  nameOf: (entry: T) => string | undefined,
  match: TicketCheck['car'],
  lastSid: string | null,
): Preselection {
  const isRecognized = match?.sid && match.sign !== '未识别'
  const onlySid = entries.length === 1 ? entries[0]?.sid : undefined
  const likelySid = isRecognized ? match.sid : (onlySid ?? lastSid)
  const selected = entries.find(({ sid }) => sid === likelySid)
  const sorted = selected ? [selected, ...entries.filter((entry) => entry !== selected)] : entries
  return {
    options: sorted.map((entry) => ({ value: entry.sid, name: nameOf(entry) || '未命名' })),
    selected: selected?.sid ?? '',
    isFromLastReceipt: Boolean(selected && !isRecognized && !onlySid),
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
  /** Kilometres to the plant; 0 if unknown. */
  distance: number
  /** Kilometres per hour; 0 if unknown. */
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
