import { useAppStore } from '@/store/modules/app'
import {
  findReport,
  putReport,
  REPORT_LISTS,
  type PendingReport,
  type ReportListName,
} from '@/store/modules/reportLists'
import { tell } from '@/store/tell'
import { DateUtil } from '@/util/dateUtil'
import { LocalStore } from '@/util/localStore'

export interface ReportRule {
  /** Minutes from the first report on, in which only so many are let through. */
  minutes: number
  times: number
  /** Whether a report in the words of the last one is refused, too. */
  noRepeat?: boolean
}

interface ReportLimit {
  /** Whether a report about the record may go out now; if not, the user reads why. */
  admits: (id: string, text?: string) => boolean
  /** Counts a report that the server has accepted. */
  sent: (id: string, text?: string) => void
}

/** Keeps people from sending the same trouble again and again; what they sent outlives a restart. */
export function useReportLimit(list: ReportListName, { minutes, times, noRepeat = false }: ReportRule): ReportLimit {
  const app = useAppStore()
  restoreReports(list)

  /** The record's entry while its window lasts. */
  function running(id: string): (PendingReport & { secondsLeft: number }) | undefined {
    const entry = findReport(app, list, id)
    const secondsLeft = entry ? minutes * 60 - (DateUtil.getLocalTimestamp() - entry.time) : 0
    return entry && secondsLeft > 0 ? { ...entry, secondsLeft } : undefined
  }

  function refusal(id: string, text: string): string {
    const entry = running(id)
    if (!entry) return ''
    const left = DateUtil.time2Remaining(entry.secondsLeft)
    if (entry.count >= times) return `${minutes}分钟内只能回报${times}次(还剩${left})`
    return noRepeat && entry.content === text ? '与上一条回报内容重复' : ''
  }

  return {
    admits(id, text = '') {
      const refused = refusal(id, text)
      if (refused) tell(refused)
      return !refused
    },
    sent(id, text = '') {
      const { time, count } = running(id) ?? { time: DateUtil.getLocalTimestamp(), count: 0 }
      putReport(app, list, { [REPORT_LISTS[list].key]: id, time, content: text, count: count + 1 })
      LocalStore.set(list, JSON.stringify(app[list]))
    },
  }
}

/** Brings back what was sent before a restart; a list that only holds its placeholder knows nothing. */
export function restoreReports(list: ReportListName): void {
  const kept = LocalStore.readJson(list, isReportList)
  if (kept && kept.length > 1) useAppStore()[list] = kept
}

function isReportList(value: unknown): value is PendingReport[] {
  return (
    Array.isArray(value) && value.every((entry) => typeof entry?.time === 'number' && typeof entry.count === 'number')
  )
}
