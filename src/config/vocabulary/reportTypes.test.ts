import { expect, test } from 'vitest'
import { findReportType, type ReportGroup } from './reportTypes'

test.each<[ReportGroup, string, boolean, string | undefined]>([
  ['pumptask', '暂停供应', false, 'report_apply_pumptask_pause'],
  ['order', '暂停供应', true, 'report_apply_pause'],
  ['order', '其他', false, 'report_apply_constructionunit_common'],
  ['order', '其他', true, 'report_apply_salesman_common'],
  ['waybill', '取消订单', true, 'report_apply_prd_task_detail_common'],
  ['driver', '其他', false, undefined],
])('a report in the group %s with the title %s (salesman: %s) has the type %s', (group, title, isSale, type) => {
  expect(findReportType(group, title, isSale)?.type).toBe(type)
})
