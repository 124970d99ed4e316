export interface Tenant {
  tid: string
  name: string
  tenantName: string
  shortName: string
  province: string
  address: string
  schedulerTel: string
  /** Centre as longitude and latitude in WGS-84, radius in metres. */
  geoFence: { center: [number, number]; radius: number }
  /** 1 for plant companies. Only these are listed for users who want to join a plant. */
  tenantType: number
  /** Login codes of the editions in which the plant can be opened. */
  appAccessablePlatform: string
  updateUrl: string
  /** Id of the plant that heads its group; absent for a plant without a group. */
  groupID?: string
}

/** A user. `id` is their id at the main gateways. The pqe and repair services use other ids. */
export interface User {
  id: string
  name: string
  mobileNo: string
  avatar: string
  /** File reference of the signature picture. */
  sign: string
  needResetPsw: boolean
  /** Ids of the plants that the user belongs to. */
  tids: string[]
  roles: { name: string }[]
  rights: string[]
}

export interface Session {
  token: string
  userID: string
  /** Id of the plant; empty for an account without a plant, or before one is chosen. */
  tid: string
  expire: string
  /** Error message for requests after the session has ended. */
  endReason?: string
}

export interface SmsCode {
  mobileNo: string
  code: string
  sentAt: number
  tries: number
}

/** An application to join a plant. */
export interface Registration {
  sid: string
  tid: string
  mobileNo: string
  name: string
  tenantName: string
  job: string
  detail: string
  remark: string
  state: 'pending' | 'refused' | 'passed'
  createTime: string
  updateTime: string
}

/** A job that users can choose when they apply to a plant. */
export interface Job {
  sid: string
  name: string
  /** Kind of applicants that the job is for, such as "sajt_customer". */
  type: string
}

/** A mixing line of a plant company. */
export interface MixingLine {
  mixerID: string
  tid: string
  code: string
  name: string
  state: string
  index: number
}

/** A setting of the plants. */
export interface ConfigEntry {
  /** Group that the setting belongs to, such as "order". */
  code: string
  key: string
  value: unknown
}

/** A strength of concrete, such as "C30". */
export interface Grade {
  strengthID: string
  strengthNo: string
  maximumSize: string
  state: string
}

/** A technical property that concrete can be ordered with, such as early strength. */
export interface Feature {
  featureID: string
  name: string
  typeName: string
  unit: string
  state: string
}

/** A code of the servers and its content, such as "ptpw_pumping" and "泵送". */
export interface CodeReference {
  type: string
  code: string
  content: string
}

export interface Release {
  platform: 'android' | 'ios'
  id: string
  tid: string
  createAt: string
  updateAt: string
  appOID: string
  productName: string
  productVer: string
  appName: string
  appVer: string
  notes: string
  attachments: { name: string; uri: string }[]
}

export interface Attachment {
  name: string
  type: string
  uri: string
}

/** A system message to a user, or a user's report. */
export interface TaskMessage {
  taskMsgID: string
  tid: string
  category: 'ptmcr_message' | 'ptmcr_report'
  type: string
  title: string
  body: string
  params: string
  state: 'ptms_new' | 'ptms_processed' | 'ptms_ignored' | 'ptms_cancelled' | 'ptms_invalid'
  /** Id of the report that a system message forwards. */
  reportID?: string
  /** Role group that a system message is meant for; any when absent. */
  roleGroup?: string
  taskID?: string
  taskNo?: string
  subtaskType?: string
  subtaskID?: string
  subtaskNo?: string
  carID?: string
  carNo?: string
  carPlateNumber?: string
  projectName?: string
  senderID: string
  senderName: string
  receiverID?: string
  createTime: string
  processorID?: string
  processorName?: string
  processTime?: string
  processRemark?: string
  attachments: Attachment[]
}

export interface ChatAccount {
  userID: string
  userName: string
  userAccount: string
  pwd: string
  /** Id of the user that the account belongs to. */
  owner: string
}

export interface StoredFile {
  uri: string
  filename: string
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

/** A record whose optional fields are all set, also those of nested records. */
export type DeepRequired<T> = T extends object ? { [K in keyof T]-?: DeepRequired<T[K]> } : T
