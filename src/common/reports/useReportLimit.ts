import {
  findReport,
  saveReport,
  REPORT_LISTS,
  type PendingReport,
  type ReportListName,
} from '@/store/modules/reportLists'
import { notify } from '@/store/notify'
import { DateUtil } from '@/util/dateUtil'
import { remainingWait } from '@/util/remainingWait'

export interface ReportRule {
  /** Length of the time window in minutes. It starts with the first report and allows only `times` reports. */
  minutes: number
  times: number
  /** Also refuses a report with the same text as the last one in the time window. */
  noRepeat?: boolean
}

interface ReportLimit {
  /** Whether a report about the record may be sent now; if not, the user is told why. */
  canSend: (id: string, text?: string) => boolean
  /** Counts a report that the server has accepted. */
  countReport: (id: string, text?: string) => void
}

/** Limits how often users can send reports about the same record. The counts survive a restart. */
export function useReportLimit(list: ReportListName, { minutes, times, noRepeat = false }: ReportRule): ReportLimit {
  /** Returns the record's entry while its time window is still running. */
  function findCurrent(id: string): (PendingReport & { secondsLeft: number }) | undefined {
    const entry = findReport(list, id)
    const secondsLeft = entry ? remainingWait(entry.time, minutes * 60, DateUtil.getLocalTimestamp()) : 0
    return entry && secondsLeft > 0 ? { ...entry, secondsLeft } : undefined
  }

  function refusalReason(id: string, text: string): string {
    const entry = findCurrent(id)
    if (!entry) return ''
    const timeLeft = DateUtil.time2Remaining(entry.secondsLeft)
    if (entry.count >= times) return `${minutes}分钟内只能回报${times}次(还剩${timeLeft})`
    return noRepeat && entry.content === text ? '与上一条回报内容重复' : ''
  }

  return {
    canSend(id, text = '') {
      const reason = refusalReason(id, text)
      if (reason) notify(reason)
      return !reason
    },
    countReport(id, text = '') {
      const { time, count } = findCurrent(id) ?? { time: DateUtil.getLocalTimestamp(), count: 0 }
      saveReport(list, { [REPORT_LISTS[list].key]: id, time, content: text, count: count + 1 })
    },
  }
}
