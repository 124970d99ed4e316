import type { GeoFence } from './project'

export interface TenantInfo {
  tenantName: string
  /** Phone number of the dispatcher on duty. */
  schedulerTel?: string
  geoFence?: GeoFence
}

/** A mixing line of the plant; orders and waybills refer to it by `mixerID`. */
export interface Rmcplant {
  mixerID: string
  code: string
  name: string
  state: string
  /** Position in lists. */
  index: number
}
