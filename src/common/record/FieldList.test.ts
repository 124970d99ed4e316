import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import FieldList from './FieldList.vue'

it('links phone numbers, so that a tap calls them', () => {
  const record = { taskNo: '13800000001', contactMobileNo: '13800000002', onDutyDriverMobileNo: '' }
  const titles = { taskNo: '订单编号', contactMobileNo: '联系电话', onDutyDriverMobileNo: '司机电话' }
  const list = mount(FieldList<typeof record, typeof titles>, { props: { record, titles } })
  expect(list.findAll('a').map((link) => [link.attributes('href'), link.text()])).toEqual([
    ['tel:13800000002', '13800000002'],
  ])
  expect(list.findAll('dd').at(-1)?.text()).toBe('–')
})
