import type { Attachment } from './file'

/** A system message to one user, or a report that a user sent. */
export interface TaskMessage {
  taskMsgID: string
  category: 'ptmcr_message' | 'ptmcr_report'
  type: string
  title?: string
  body?: string
  /** JSON text with the sender's role and the report's values. */
  params?: string
  state: 'ptms_new' | 'ptms_processed' | 'ptms_ignored' | 'ptms_cancelled' | 'ptms_invalid'
  taskID?: string
  taskNo?: string
  /** Type of the related record, such as a waybill. Absent if the message is about the order itself. */
  subtaskType?: 'ptmst_detail' | 'ptmst_auxiliary' | 'ptmst_pump' | 'ptmst_pipe' | 'ptmst_car'
  subtaskID?: string
  subtaskNo?: string
  carID?: string
  carNo?: string
  carPlateNumber?: string
  projectName?: string
  senderName?: string
  senderID?: string
  receiverID?: string
  createTime: string
  processorName?: string
  processorID?: string
  processTime?: string
  processRemark?: string
  attachments?: Attachment[]
}
