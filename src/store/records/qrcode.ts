export type CodedKind = 'prd_task_detail' | 'sys_car'

/** A code and the waybill or car that it stands for. */
export interface QrcodeInfo {
  /** The whole text that the code holds. */
  quickResponseCodeID: string
  relationResourceId: string
  relationResourceType: CodedKind
  /** The record itself; for a car, its number and the pumpman on duty. */
  relationData?: { code?: string; onDutyPumpManName?: string; [field: string]: unknown }
}
