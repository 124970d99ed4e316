import type { MaterialReceiptState } from '@/config/vocabulary/materialReceipts'
import type { Degrees } from '@/util/coordinates'

export type { MaterialReceiptState }

/** A delivery of raw material. Times are in milliseconds, weights in kilograms. */
export interface MaterialReceipt {
  sid: string
  /** The `uri` of the photographed ticket on the file service. */
  receipt?: string
  batchNumber?: string
  deliveryNo: string
  customer?: string
  supplierName?: string
  materialName?: string
  materialSpeciesContent?: string
  /** The silo or storage bin where the material is unloaded. */
  inventoryName?: string
  driverName?: string
  plateNumber: string

  /** Weights on the supplier's ticket. */
  grossWeight: number
  tareWeight: number
  netWeight: number
  /** Weights measured by the plant's own weighbridge. The tare weight is measured last. */
  mixerGrossWeight?: number
  mixerTareWeight?: number
  mixerNetWeight?: number

  state: MaterialReceiptState
  stateContent?: string
  remark?: string
  /** True if the storage bin is full, so that the truck has to wait. */
  isWarehousing?: boolean
  createTime?: number
  deliveryTime?: number
  estimatedArrivalTime?: number
  updateTime?: number
  /** Kilometres from the supplier. */
  distance?: number
}

/** Request body for creating a receipt. */
export interface MaterialReceiptBody {
  batchNumber: string
  deliveryNo: string
  carSid: string
  /** Mobile number of the driver. */
  driver: string
  deliveryTime: number
  materialSid: string
  supplierVendorSid: string
  transportationVendorSid: string
  grossWeight: number
  tareWeight: number
  netWeight: number
  distance: number
  estimatedArrivalTime: number
  receipt: string
  remark: string
}

type TicketLabels = Readonly<Record<string, { key: string }>>

/** The labels that suppliers print before each field of their tickets. */
export interface TicketDictionary {
  dictionary: TicketLabels
  tare: TicketLabels
  net: TicketLabels
  gross: TicketLabels
}

/** The plant's record that matches a name on the ticket. If there is none, `sid` is empty or `sign` is "未识别". */
interface TicketMatch {
  sid: string
  sign?: string
}

/** The receipt that the service suggests for a ticket, with alternatives to choose from. Weights are in kilograms. */
export interface TicketCheck {
  customer?: string
  batchNumber?: string
  deliveryNo?: string
  grossWeight?: number
  tareWeight?: number
  netWeight?: number
  car?: TicketMatch
  material?: TicketMatch
  supplier?: TicketMatch
  transportation?: TicketMatch
  carList?: { sid: string; plateNumber?: string }[]
  materialList?: { sid: string; name?: string }[]
  supplierList?: { sid: string; name?: string }[]
  transportationList?: { sid: string; name?: string }[]
}

export interface MaterialSummary {
  /** Number of deliveries. */
  totalCount?: number
  totalNetWeight?: number
}

/** Trucks waiting at the plant. */
export interface MaterialQueue {
  /** Plate numbers by unloading building. Buildings without trucks may have no list. */
  dischargeQueue?: Record<string, string[] | undefined>
  /** Drivers who wait for the weighbridge, in queue order. */
  driverQueue?: { plateNumber: string; driverName?: string; updateTime?: number }[]
}

/** A truck between the supplier and the plant. "GPS" fields use the phone's coordinate system, others the map's. */
export interface MaterialCar {
  plateNumber: string
  lon: Degrees
  lat: Degrees
  /** Kilometres per hour. */
  vec1?: number
  srcLon?: Degrees
  srcLat?: Degrees
  srcLonGPS?: Degrees
  srcLatGPS?: Degrees
  destLon?: Degrees
  destLat?: Degrees
  destLonGPS?: Degrees
  destLatGPS?: Degrees
  /** Radius of the plant's geofence, in metres. */
  destRadius?: number
}
