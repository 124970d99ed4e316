import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { Drawing } from '@/common/charts/drawings'
import PickerDialog from '@/common/form/PickerDialog.vue'
import { companyLines } from './companyCharts'
import MonthField from './MonthField.vue'
import { currentMonth, lastSelectableMonth } from './months'
import { PER_VOLUME, perVolumeDrawing } from './perVolume'

const companies = [{ tenant_id: 't1', tenant_name: '<b>丙</b>' }]
const seriesOf = ({ option }: Drawing) => option.series.map(({ name, data }) => [name, data])

it.each([
  ['consumes', 35, { 1: 280, 2: 60, 3: 70 }, { 折C30总胶: 370, 扣水容重: 410, 总胶用量: 410, 砂子: undefined }],
  ['consumes', 25, { 1: 280, 2: 60, 3: 70 }, { 折C30总胶: 450 }],
  ['consumes', 32, {}, { 折C30总胶: -16, 总胶用量: 0, 水泥: undefined, 平均标号: 32 }],
  ['cost', 25, { 1: 200, 4: 100 }, { 折C30: 310, 总和: 300, 总胶成本: 200, 石: 100 }],
  ['cost', 30, { 1: 200, 6: 100 }, { 折C30: 300, 外加剂: 100 }],
] as const)(
  'calculates the values per cubic metre (%s) at grade %i from %j',
  (name, aveStrength, amounts, expected) => {
    const kind = PER_VOLUME[name]
    const value = Object.entries(amounts).map(([type, amount]) => ({
      material_type: Number(type),
      [kind.amount]: amount,
    }))
    const [[company, values] = []] = seriesOf(
      perVolumeDrawing(kind)({ companies, response: [{ tenantId: 't1', aveStrength, value }] }),
    )
    expect(company).toBe('<b>丙</b>')
    const byName = Object.fromEntries(kind.labels.map((label, index) => [label, (values as number[])[index]]))
    expect(byName).toMatchObject(expected)
  },
)

it('assigns values to months, names the company with the highest value, and shows unknown companies by ID', () => {
  vi.useFakeTimers({ now: new Date('2023-03-03T10:20:00+08:00') })
  const dated = (...months: [string, (number | string)?][]) => months.map(([date, value]) => ({ date, value }))
  const response = [
    { tenant_id: 't1', value: dated(['202301', 12.4], ['202303', 5], ['202303', 7]) },
    { tenant_id: 't9', value: dated(['202301'], ['202302', '9'], ['202304', 99]) },
  ]
  const drawing = companyLines({ companies, response }, 'thisYear', { formatValue: (value) => `${value}个` })
  vi.useRealTimers()
  expect(seriesOf(drawing)).toEqual([
    ['<b>丙</b>', [12.4, 0, 7]],
    ['t9', [0, 9, 0]],
  ])
  expect(drawing.summary).toEqual(['3月', '<b>丙</b>最高:7个'])
})

it.each([
  ['2023-03-01T07:00:00+08:00', '2023-02', '2023-02'],
  ['2023-03-01T09:00:00+08:00', '2023-03', '2023-02'],
  ['2023-03-02T08:00:00+08:00', '2023-03', '2023-03'],
])('at %s the current month is %s, and the last month that can be picked is %s', (now, current, last) => {
  vi.useFakeTimers({ now: new Date(now) })
  expect([currentMonth(), lastSelectableMonth()]).toEqual([current, last])
  vi.useRealTimers()
})

it('on the first day of a year, the month dialog opens at the last month of the previous year', async () => {
  vi.useFakeTimers({ now: new Date('2023-01-01T09:00:00+08:00') })
  const field = mount(MonthField, { props: { modelValue: currentMonth() } })
  await field.get('button').trigger('click')
  field.getComponent(PickerDialog).vm.$emit('pick')
  vi.useRealTimers()
  expect(field.emitted('update:modelValue')).toEqual([['2022-12']])
})
