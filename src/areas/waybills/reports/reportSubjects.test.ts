import { expect, it } from 'vitest'
import { reportMessage, type ReportValues } from '@/common/reports/exceptionReport'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import type { WaybillState } from '@/store/records/waybill'
import { waybillReport } from './reportSubjects'

it.each<[RoleGroupName, WaybillState, body: string, type: string]>([
  // Messages put 请求 before the requested handling, even if its name already begins with it.
  ['driver', 'ptds_returning', '轮胎炸了。请求请求转料。预计处理时间: 半小时内。', 'transfermaterial'],
  ['fleet', 'ptds_delivering', '轮胎炸了。请求请求转料。预计处理时间: 半小时内。', 'transfermaterial'],
  ['customer', 'ptds_delaying', '工地未准备好。请求暂停发货。预计处理时间: 半小时内。', 'common'],
  ['customer', 'ptds_unloading', '质量不合格。请求回厂处理。预计处理时间: 半小时内。', 'backtreat'],
  // This state has no predefined choices, so the test enters a text.
  ['customer', 'ptds_completed', '漏浆。请求回电。', 'common'],
])('the default report of the role %s for a load in the state %s is "%s"', (role, state, body, type) => {
  const subject = waybillReport({ taskDetailID: 'w', taskDetailNo: 'W', state }, { taskID: 'o', taskNo: 'O' }, role)
  const selected = { exceptionSelected: '', handleSelected: '', handleTimeSelected: '', ...subject.initialValues }
  const entered = selected.handleSelected ? {} : { exceptionText: '漏浆', handleText: '回电' }
  const values: ReportValues = { exceptionText: '', handleText: '', ...selected, ...entered }
  expect(reportMessage(subject, values)).toMatchObject({ body, type: `report_apply_prd_task_detail_${type}` })
})
