import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ChartOption } from '@/common/charts/renderer'
import { joinTenantIds } from '@/store/modules/boss'
import type { TenantSeries } from '@/store/records/boss'
import { companySums, groupOption, groupText, OUTPUTS } from './groupProduction'
import { splitOption, splitText, type TimeLimit } from './splitProduction'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2023-03-03T10:20:00') }))
afterEach(() => void vi.useRealTimers())

const series = ({ series }: ChartOption) => series.map(({ data }) => data)
const labels = ({ xAxis }: ChartOption) => (xAxis as { data: string[] }).data
const split = (pump: number[], unPump: number[]) => ({
  pump: pump.map((value) => ({ value })),
  unPump: unPump.map((value) => ({ value })),
})

it.each<[TimeLimit, number[], number]>([
  ['today', [], 24],
  ['today', [1, 2, 3], 3],
  ['tenDays', [], 10],
  ['thisYear', [], 3],
  ['thisYear', [5], 3],
  ['lastYear', [5], 12],
])('the chart of the period %s with the volumes %j has %i bars', (period, volumes, barCount) => {
  const [pumped, other] = series(splitOption(period, split(volumes, volumes)))
  expect(pumped).toEqual(Array.from({ length: barCount }, (_, index) => volumes[index] ?? 0))
  expect(other).toHaveLength(barCount)
})

it('adds up only the visible series', () => {
  const volumes = split([1000, 0.04], [234, 0])
  const texts = [[], ['非泵方量'], ['泵送方量'], ['泵送方量', '非泵方量']].map((hidden) => splitText(volumes, hidden))
  expect(texts).toEqual([
    '累计实际生产方量:1234方',
    '累计实际泵送方量:1000方',
    '累计实际非泵方量:234方',
    '累计实际生产方量:0方',
  ])
  expect(splitText({}, [])).toBe('累计实际生产方量:0方')
  expect(splitText({ pump: [{ value: 3 }, {}] }, [])).toBe('累计实际生产方量:3方')
  expect(series(splitOption('today', {}))[0]).toHaveLength(24)
})

const tenants = [
  { tenant_id: 'a', tenant_name: '湘湖' },
  { tenant_id: "b' or '1", tenant_name: '钱江' },
]

it('shows the volumes of each company at their dates, and includes dates outside the axis in the total', () => {
  const companies: TenantSeries[] = [
    {
      tenant_id: 'a',
      value: [['2023-02-21', 4] as const, ['2023-02-28', 6] as const, ['2023-03-03', 2] as const].map(toDatedValue),
    },
    { tenant_id: tenants[1]?.tenant_id ?? '', value: [toDatedValue(['2023-03-01', 0.5]), { date: '2023-03-02' }] },
  ]
  const option = groupOption('tenDays', companies, tenants)
  expect(labels(option)).toEqual(['22号', '23号', '24号', '25号', '26号', '27号', '28号', '1号', '2号', '3号'])
  expect(series(option)).toEqual([
    [0, 0, 0, 0, 0, 0, 6, 0, 0, 2],
    [0, 0, 0, 0, 0, 0, 0, 0.5, 0, 0],
  ])
  expect(option.series.map(({ name }) => name)).toEqual(['湘湖', '钱江'])
  const [hours] = series(groupOption('yesterday', [{ tenant_id: 'a', value: [toDatedValue(['14:00', 8])] }], tenants))
  expect(hours?.indexOf(8)).toBe(14)
  expect(groupText('今日', OUTPUTS[0], companies)).toBe('今日各商户累计总产量：12.50 方')
  expect(companySums(companies, tenants)).toEqual({ 湘湖: '12方', 钱江: '0.5方' })
})

const toDatedValue = ([date, value]: readonly [string, number]) => ({ date, value })

it('requests only companies whose ids have no special characters', () => {
  expect(joinTenantIds([...tenants, { tenant_id: 'c-2_x', tenant_name: '' }], 'quoted')).toBe("'a','c-2_x'")
  expect(joinTenantIds(tenants, 'bare')).toBe('a')
})
