import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DateUtil } from './dateUtil'
import { convertFilterDate, convertFilterTimestampDate } from './filterSpans'
import { IsoDateUtil } from './isoDateUtil'

beforeEach(() => vi.useFakeTimers({ now: new Date('2023-01-31T15:20:30.500+08:00') }))
afterEach(() => vi.useRealTimers())

const seconds = (text: string) => Date.parse(text) / 1000
const may1 = (time: string) => `2020-05-01T${time}+08:00`

test.each([
  [{ name: '今天' }, '2023-01-31', '2023-01-31'],
  [{ name: '昨天' }, '2023-01-30', '2023-01-30'],
  [{ name: '近3天内' }, '2023-01-28', '2023-02-03'],
  [{ name: '近30天内' }, '2023-01-01', '2023-03-02'],
  [{ name: '自定义', value: ['2020-02-28', '2020-02-29'] }, '2020-02-28', '2020-02-29'],
])('the filter %j covers whole days', (choice, first, last) => {
  const [start, end] = [`${first}T00:00:00+08:00`, `${last}T23:59:59+08:00`]
  expect(convertFilterDate(choice)).toEqual([start, end])
  expect(convertFilterTimestampDate(choice)).toEqual([seconds(start), seconds(end) + 1])
})

test.each([
  undefined,
  null,
  { name: '' },
  { name: '全部', value: 'all' },
  { name: '自定义', value: ['2020-02-28', ''] },
])('the filter %j restricts nothing', (choice) =>
  expect([convertFilterDate(choice), convertFilterTimestampDate(choice)]).toEqual([[], []]),
)

test('counts only full days and hours, but a span that is one second short of an hour counts as a full one', () => {
  const { apartHourString, apartDateString } = IsoDateUtil
  expect(apartHourString(may1('08:00:00'), may1('08:59:59'))).toBe(1)
  expect(apartHourString(may1('08:00:00'), may1('08:59:58'))).toBe(0)
  expect(apartDateString('2020-05-02T10:00:00+08:00', may1('10:00:00'))).toBe(-1)
  expect(apartDateString(may1('10:00:00'), '2020-05-02T09:59:59+08:00')).toBe(0)
})

test.each([null, undefined, '', 'soon', '0001-01-01T00:00:00Z', '1970-01-01T00:00:00Z'])(
  'a time of %j counts as not set and is shown as an empty text',
  (time) => expect([IsoDateUtil.judgeDateIsValid(time), IsoDateUtil.time2LocalTime(time)]).toEqual([false, '']),
)

test('formats times in the local time zone, and returns 0 for a time that is not set', () => {
  expect(IsoDateUtil.time2NoYearLocalTimeSecond('2020-04-30T23:05:09Z')).toBe('05-01 07:05:09')
  expect([`${seconds(may1('07:05:09'))}.9`, '', 0].map(DateUtil.timestamp2LocalTimeSecond)).toEqual([
    '2020-05-01 07:05:09',
    0,
    0,
  ])
})

test('combines a local date with a time, and adds fractions of hours', () => {
  expect(IsoDateUtil.strings2Time('2020-05-01', '08:30')).toBe(may1('08:30:00'))
  expect(DateUtil.strings2Timestamp('2020-05-01', '08:30')).toBe(seconds(may1('08:30:00')))
  expect(IsoDateUtil.hourApart2Time('2020-05-01T00:00:00Z', 1.5)).toBe(may1('09:30:00'))
  expect(IsoDateUtil.hourApart2Time('', 1)).toBe('')
})

test('converts an expiry time to seconds, a missing one to 0 and an invalid one to NaN', () => {
  const texts = [may1('08:00:00.700'), null, 'soon']
  expect(texts.map(DateUtil.string2Timestamp)).toEqual([seconds(may1('08:00:00')), 0, NaN])
})

test('compares dates by whole seconds, and returns false for invalid ones', () => {
  const { compareDateString } = DateUtil
  expect(compareDateString(may1('08:00:00.900'), may1('08:00:00.100'))).toBe(true)
  expect(compareDateString(may1('08:00:01'), may1('08:00:00'))).toBe(false)
  expect(compareDateString(undefined, may1('08:00:00'))).toBe(false)
})

test('one year before 29 February is 1 March', () => {
  vi.setSystemTime(new Date('2024-02-29T12:00:00+08:00'))
  expect(DateUtil.getLastYearTodayTimestamp()).toBe(seconds('2023-03-01T00:00:00+08:00'))
})

test.each([
  [60, '60秒'],
  [61, '1分钟'],
  [90, '2分钟'],
  [150, '3分钟'],
])('shows %s remaining seconds as %s', (remaining, text) => expect(DateUtil.time2Remaining(remaining)).toBe(text))
