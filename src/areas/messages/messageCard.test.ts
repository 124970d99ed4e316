import { expect, it } from 'vitest'
import type { TaskMessage } from '@/store/records/message'
import { getAction, stateName, subjectOf } from './messageCard'

const message = (fields: Partial<TaskMessage>) =>
  ({ category: 'ptmcr_message', type: 'msg_common', state: 'ptms_new', taskNo: 'DD1', ...fields }) as TaskMessage

it.each<[Partial<TaskMessage>, string, string, id?: string]>([
  [{}, '订单编号', 'DD1'],
  [{ taskNo: undefined, taskID: 'd1' }, '订单编号', '', 'd1'],
  [{ carNo: '08' }, '车辆编号', '08'],
  [{ type: 'msg_mixing_car_queuing', carNo: '08', subtaskType: 'ptmst_detail', subtaskNo: 'HD1' }, '车辆编号', '08'],
  [{ subtaskType: 'ptmst_detail', subtaskNo: 'HD1' }, '货单编号', 'HD1'],
  [{ type: 'report_apply_cancel', carNo: '08' }, '订单编号', 'DD1'],
])('finds the subject of the message %j', (fields, title, value, id) => {
  expect(subjectOf(message(fields))).toEqual({ title, value, id })
})

it.each<[Partial<TaskMessage>, string, string | undefined]>([
  [{}, '未读', '消息确认'],
  [{ type: 'confirm_open_constructionunit' }, '未读', '开盘确认'],
  // Only reports can be cancelled, so this state has no name for messages.
  [{ state: 'ptms_cancelled' }, 'ptms_cancelled', undefined],
  [{ category: 'ptmcr_report', type: 'confirm_order_change' }, '未处理', '撤回变更'],
  [{ category: 'ptmcr_report', type: 'report_apply_pause' }, '未处理', '撤销反馈'],
  [{ category: 'ptmcr_report', state: 'ptms_cancelled' }, '已撤销', undefined],
  // A dispatcher has only read the first of these reports. The other two have a result.
  [{ category: 'ptmcr_report', state: 'ptms_processed', type: 'report_apply_cancel' }, '已阅', undefined],
  [{ category: 'ptmcr_report', state: 'ptms_processed', processRemark: '已按申请安排' }, '已处理', undefined],
  [{ category: 'ptmcr_report', state: 'ptms_processed', type: 'confirm_order_change' }, '已处理', undefined],
])('shows the state and the available action of the message %j', (fields, name, action) => {
  expect([stateName(message(fields)), getAction(message(fields))]).toEqual([name, action])
})
