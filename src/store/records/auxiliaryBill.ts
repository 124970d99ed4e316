/** An auxiliary task: a task of a mixer driver other than a waybill, usually for an order. */
export interface AuxiliaryBill {
  auxiliaryID: string
  auxiliaryNo: string
  /** Type of the task, which is also its title. */
  typeName: string
  state: 'pas_new' | 'pas_executing' | 'pas_done' | 'pas_cancelled'
  /** Empty for a task without an order. */
  taskID?: string
  taskNo?: string
  projectName?: string
  tripTimes?: number
  remark?: string
  driverID?: string
  driverName?: string
  driverMobileNo?: string
  mixingCarID?: string
  mixingCarNo?: string
  mixingCarPlateNumber?: string
  /** "returning" on the way back. */
  direction?: string
  createTime: string
  updateTime?: string
}
