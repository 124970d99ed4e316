import { DateUtil } from '@/util/dateUtil'

const DAY_SECONDS = 86400

/** A query for the statistics of one object by period. Times are Unix seconds; `end` is exclusive. */
export type StatisticsQuery = {
  sort?: 'name' | 'start'
  filter: {
    /** "g" is the whole plant. */
    obj: 'g' | 'driver' | 'pumpman' | 'pipeman' | 'salesman' | 'project'
    objectID?: string
    period: 'hourly' | 'daily' | 'monthly' | 'yearly'
    range?: 'day' | 'month' | 'year'
    start?: number
    end?: number
  }
}

/**
 * Queries for the statistics that screens show, by role group. Each call creates a query for the current date. If it
 * has neither `start` nor `range`, the first row of the response has the values of the current day, month or year.
 */
export const StatisticsPresets = {
  scheduler: {
    dailyStatisForToday: () => plant({ period: 'daily' }),
    dailyStatisForYesterday: () => plant({ period: 'daily', ...yesterday() }),
    /** Despite its name, this is for the current month. */
    monthStatisForThisYear: () => plant({ period: 'monthly' }),
    yearStatisForThisYear: () => plant({ period: 'yearly' }),
    hourlyStatisForYesterday: () => plant({ period: 'hourly', range: 'day', ...yesterday() }, 'name'),
    dailyStatisForTenDay: () =>
      plant({ period: 'daily', start: today() - 9 * DAY_SECONDS, end: today() + DAY_SECONDS }, 'name'),
    hourlyStatisForToday: () => plant({ period: 'hourly', range: 'day', start: today() }, 'name'),
    /** Not used yet. */
    hourlyStatisForLastYearToday: () =>
      plant({ period: 'hourly', range: 'day', start: DateUtil.getLastYearTodayTimestamp() }),
    dailyStatisForThisMonth: () => plant({ period: 'daily', range: 'month' }, 'start'),
    monthlyStatisForThisYear: () => plant({ period: 'monthly', range: 'year' }, 'name'),
    monthlyStatisForLastYear: () =>
      plant({ period: 'monthly', range: 'year', start: DateUtil.getLastYearTimestamp() }, 'name'),
  },
  driver: { monthlyAboutWaybills: monthly('driver'), monthlyAboutDriverauxiliarys: monthly('driver') },
  pump: { monthlyAboutPumpTasks: monthly('pumpman'), monthlyAboutWaybills: monthly('pumpman') },
  pipe: { monthlyAboutPipeTasks: monthly('pipeman') },
  /** Not used yet. Without an id, the service uses the signed-in salesman. */
  sale: { monthlyAboutWaybills: monthly('salesman'), monthlyAboutOrders: monthly('salesman') },
  /** The id is the contract id of a project. */
  customer: { monthlyAboutWaybills: monthly('project'), monthlyAboutOrders: monthly('project') },
} as const

type Filter = StatisticsQuery['filter']

function plant(filter: Omit<Filter, 'obj'>, sort?: StatisticsQuery['sort']): StatisticsQuery {
  return { ...(sort && { sort }), filter: { obj: 'g', ...filter } }
}

function monthly(obj: Filter['obj']) {
  return (objectID = ''): StatisticsQuery => ({ filter: { obj, objectID, period: 'monthly' } })
}

function today(): number {
  return DateUtil.getTodayTimestamp()
}

function yesterday(): { start: number; end: number } {
  return { start: today() - DAY_SECONDS, end: today() }
}
