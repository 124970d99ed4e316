import dayjs from 'dayjs'
import { DateUtil, readDate } from './dateUtil'

/** The selected option of a time filter. For a custom range, `value` contains its first and last day. */
interface TimeChoice {
  name: string
  value?: unknown
}

/** The first day and the day after the last, relative to today. "近3天内" means three days back and three days ahead. */
const periods = new Map<string, readonly [number, number]>([
  ['今天', [0, 1]],
  ['明天', [1, 2]],
  ['昨天', [-1, 0]],
  ['近3天内', [-3, 4]],
  ['近10天内', [-10, 11]],
  ['近30天内', [-30, 31]],
])

/** Returns the first and the last second of the range, or an empty array for no restriction. */
export function convertFilterDate(choice?: TimeChoice | null): [string, string] | [] {
  const span = daySpan(choice)
  return span ? [dayjs(span[0]).format(), dayjs(span[1]).subtract(1, 'second').format()] : []
}

/** Returns the range in Unix seconds, up to the midnight after its last day, or an empty array for no restriction. */
export function convertFilterTimestampDate(choice?: TimeChoice | null): [number, number] | [] {
  const span = daySpan(choice)
  return span ? [dayjs(span[0]).unix(), dayjs(span[1]).unix()] : []
}

function daySpan(choice?: TimeChoice | null): [Date, Date] | undefined {
  if (choice?.name === '自定义') return chosenDays(choice.value)
  const period = periods.get(choice?.name ?? '')
  return period && [DateUtil.getDayAfterToday(period[0]), DateUtil.getDayAfterToday(period[1])]
}

/** Returns undefined until both days are selected. */
function chosenDays(value: unknown): [Date, Date] | undefined {
  const [first, last] = Array.isArray(value) ? value.map((day) => readDate(String(day)).startOf('day')) : []
  return first?.isValid() && last?.isValid() ? [first.toDate(), last.add(1, 'day').toDate()] : undefined
}
