import dayjs from 'dayjs'
import { DateUtil, readDate } from './dateUtil'

/** The option that a filter sheet saved for a time; a custom one holds its first and last day. */
interface TimeChoice {
  name: string
  value?: unknown
}

/** First day and the day after the last, counted from today. */
const periods = new Map<string, readonly [number, number]>([
  ['今天', [0, 1]],
  ['明天', [1, 2]],
  ['昨天', [-1, 0]],
  ['近3天内', [-3, 4]],
  ['近10天内', [-10, 11]],
  ['近30天内', [-30, 31]],
])

/** For "@BETWEEN" filters: the first and the last second of the span as texts, or empty for no restriction. */
export function convertFilterDate(choice?: TimeChoice | null): [string, string] | [] {
  const span = daySpan(choice)
  return span ? [dayjs(span[0]).format(), dayjs(span[1]).subtract(1, 'second').format()] : []
}

/** For queries in Unix seconds: the span ends at the midnight after its last day. Empty for no restriction. */
export function convertFilterTimestampDate(choice?: TimeChoice | null): [number, number] | [] {
  const span = daySpan(choice)
  return span ? [dayjs(span[0]).unix(), dayjs(span[1]).unix()] : []
}

function daySpan(choice?: TimeChoice | null): [Date, Date] | undefined {
  if (choice?.name === '自定义') return chosenDays(choice.value)
  const period = periods.get(choice?.name ?? '')
  return period && [DateUtil.getDayAfterToday(period[0]), DateUtil.getDayAfterToday(period[1])]
}

/** Undefined until both days are chosen. */
function chosenDays(value: unknown): [Date, Date] | undefined {
  const [first, last] = Array.isArray(value) ? value.map((day) => readDate(String(day)).startOf('day')) : []
  return first?.isValid() && last?.isValid() ? [first.toDate(), last.add(1, 'day').toDate()] : undefined
}
