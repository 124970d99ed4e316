import type { GeoFence } from './project'

export interface Tenant {
  tid: string
  name: string
  /** Login codes of the editions that can be used with this tenant, separated by commas. */
  appAccessablePlatform?: string
  /** The address from which the app loads the hot updates for this tenant. */
  updateUrl?: string
}

/** Response to a token request. */
export interface AccountToken {
  token: string
  expire: string
  accountOID: string
  tenants?: Tenant[]
  mobileNo?: string
  name?: string
  avatar?: string
  updateUrl?: string
}

export interface UserInfo {
  id: string
  /** The user's id at the pqe service. */
  userID?: string
  name: string
  mobileNo: string
  tid?: string
  avatar?: string
  sign?: string
  roles?: { name: string }[]
  rights?: string[]
  /** The user's id at the repair services. */
  rabcUserId?: string
  needResetPsw?: boolean
}

export interface NewPassword {
  password: string
  unlockCode: string
  /** Users confirm their identity with either the old password or a code. */
  oldPassword?: string
  vcode?: string
}

/** A job that a plant offers to applicants. */
export interface AppJob {
  name: string
  sid: string
}

/** A plant company of the public directory. */
export interface TenantListing {
  tid: string
  tenantName: string
  name?: string
  shortName?: string
  province?: string
  address?: string
  schedulerTel?: string
  geoFence?: GeoFence
}

/** An application to join a plant, as shown to the applicant. */
export interface JoinApplication {
  tenantName: string
  job: string
  state: 'pending' | 'refused' | 'passed'
  createTime: string
  /** Missing until the plant has decided. */
  updateTime?: string
}

export interface NewAccount {
  mobileNo: string
  name: string
  password: string
  vcode: string
}

/**
 * A registration in the edition `zel`, which calls plants merchants. The user applies to a plant from the directory, or
 * enters only its name.
 */
export type NewMerchantAccount = Omit<NewAccount, 'vcode'> & {
  vcode?: string
  tenantId?: string
  tenantRegName?: string
}
