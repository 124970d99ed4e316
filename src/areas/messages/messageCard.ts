import type { MessageAction } from './messageActions'
import type { TaskMessage } from '@/store/records/message'

/** Whether a message is about a truck itself, even if it also has an order or a task. */
export function isCarMessage({ type, carNo }: Pick<TaskMessage, 'type' | 'carNo'>): boolean {
  return (
    type.startsWith('msg_mixing_car') ||
    type.startsWith('report_mixing_car') ||
    type === 'report_apply_driver_common' ||
    (type === 'msg_common' && Boolean(carNo))
  )
}

const subjectTitles: Readonly<Record<string, string>> = {
  ptmst_detail: '货单编号',
  ptmst_auxiliary: '辅助单编号',
  ptmst_pump: '泵送单编号',
  ptmst_pipe: '接管单编号',
  ptmst_car: '车辆编号',
}

/** The record that a message is about. */
interface Subject {
  title: string
  /** The number of the record. Empty if the message has only the record's ID. */
  value: string
  id?: string
}

export function subjectOf(message: TaskMessage): Subject {
  const { carID, carNo = '', subtaskType = '', subtaskID, subtaskNo = '', taskID, taskNo = '' } = message
  if (isCarMessage(message)) return { title: '车辆编号', value: carNo, id: carID ?? subtaskID }
  const title = subjectTitles[subtaskType]
  return title ? { title, value: subtaskNo, id: subtaskID ?? taskID } : { title: '订单编号', value: taskNo, id: taskID }
}

const messageStateNames: Readonly<Record<string, string>> = {
  ptms_new: '未读',
  ptms_processed: '已阅',
  ptms_ignored: '忽略',
  ptms_invalid: '失效',
}
const reportStateNames: Readonly<Record<string, string>> = {
  ptms_new: '未处理',
  ptms_processed: '已处理',
  ptms_ignored: '已忽略',
  ptms_cancelled: '已撤销',
  ptms_invalid: '失效',
}

export function stateName(message: TaskMessage): string {
  const { category, state } = message
  const isOnlyRead = state === 'ptms_processed' && !isHandled(message)
  return (category === 'ptmcr_message' || isOnlyRead ? messageStateNames : reportStateNames)[state] ?? state
}

/**
 * Whether the plant has dealt with a processed report. Reports are also processed as soon as a dispatcher has read
 * them, but then have no result. Change requests are not: they are processed only when they are granted or refused.
 */
function isHandled({ type, processRemark }: TaskMessage): boolean {
  return type === 'confirm_order_change' || Boolean(processRemark)
}

/** Returns the action for a message that has not been handled yet. */
export function getAction({ category, state, type }: TaskMessage): MessageAction | undefined {
  if (state !== 'ptms_new') return undefined
  if (category !== 'ptmcr_message') return type === 'confirm_order_change' ? '撤回变更' : '撤销反馈'
  if (type === 'confirm_open_constructionunit') return '开盘确认'
  // This is the complete name of the type on the server, including the note.
  return type === '预约确认(注：待完善)' ? '预约确认' : '消息确认'
}
