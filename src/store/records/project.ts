/** The sales contract under which a customer orders. */
export interface Project {
  contractID: string
  contractNo: string
  projectName: string
  /** Some responses contain the project's name here. */
  name?: string
  customerName?: string
  /** Only "scs_progressing" allows new orders. */
  state?: string
  /** True if the customer has overdue payments. */
  ifArrearage?: boolean
  constructionManager?: SiteContact[]
  constructionMember?: SiteContact[]
  totalDistances?: TransportDistance[]
  /** Grades and features of concrete that were agreed for the project. */
  strength?: { strengthNo: string }[]
  characteristic?: { name: string }[]
  slumpDeviation?: number
  /** Pump cars bound to the contract. */
  pump?: { pumpID: string }[]
  navRoutes?: NavRoute[]
  geoFence?: GeoFence
  /** The planned volume, in cubic metres. */
  estimatedNumber?: number
  distance?: number
  salesman?: { userID: string }[]
}

export interface SiteContact {
  name: string
  mobileNo: string
  contactID: string
}

export interface TransportDistance {
  contractTotalDistID: string
  name?: string
  /** Kilometres. */
  totalDist: number
}

export interface NavRoute {
  /** 0 for the way to the site, 1 for the way back. */
  return: 0 | 1
  /** Longitude and latitude. */
  waypoints?: [number, number][]
}

export interface GeoFence {
  type?: string
  /** Longitude and latitude in WGS-84; empty without a fence. */
  center?: [number, number] | []
  /** Metres. */
  radius?: number
}
