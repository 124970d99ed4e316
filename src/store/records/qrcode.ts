export type QrcodeRecordType = 'prd_task_detail' | 'sys_car'

/** A QR code and the waybill or car that it identifies. */
export interface QrcodeInfo {
  /** The full text of the code. */
  quickResponseCodeID: string
  relationResourceId: string
  relationResourceType: QrcodeRecordType
  /** The waybill or car itself. The two named fields belong to a car: its number and the pumpman on duty. */
  relationData?: { code?: string; onDutyPumpManName?: string; [field: string]: unknown }
}
