/** A task of a mixer driver beside the waybills, mostly for an order. */
export interface AuxiliaryBill {
  auxiliaryID: string
  auxiliaryNo: string
  /** Its kind, which is also its title. */
  typeName: string
  state: 'pas_new' | 'pas_executing' | 'pas_done' | 'pas_cancelled'
  /** Empty without an order. */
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
