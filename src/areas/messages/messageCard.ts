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

export function stateName({ category, state }: Pick<TaskMessage, 'category' | 'state'>): string {
  return (category === 'ptmcr_message' ? messageStateNames : reportStateNames)[state] ?? state
}

/** Returns the action for a message that has not been handled yet. */
export function getAction({ category, state, type }: TaskMessage): MessageAction | undefined {
  if (state !== 'ptms_new') return undefined
  if (category !== 'ptmcr_message') return type === 'confirm_order_change' ? '撤回变更' : '撤销反馈'
  if (type === 'confirm_open_constructionunit') return '开盘确认'
  // This is the complete name of the type on the server, including the note.
  return type === '预约确认(注：待完善)' ? '预约确认' : '消息确认'
}
