import { FlowTable } from '@/flow/flowTable'
import { toAttachments } from '@/store/modules/file'
import type { TaskMessage } from '@/store/records/message'
import type { ReportListName } from '@/store/modules/reportLists'
import { Cancelled } from '@/store/requests/context'
import { useUpload } from '../media/useUpload'
import { useReportLimit, type ReportRule } from './useReportLimit'

interface Report {
  /** The record for which reports are counted. */
  id: string
  message: Partial<TaskMessage>
  /** Pictures and videos as data URLs. */
  files?: string[]
  /** The text by which a repeated report is recognized; by default the message's body. */
  content?: string
}

interface ReportResult {
  /** Whether the server has accepted the report. If not, the user has been told why, or has cancelled the upload. */
  isSent: boolean
  /** True if the report was sent without its pictures, because their upload has failed. The user has been told. */
  areFilesMissing?: boolean
}

interface ReportSender {
  upload: ReturnType<typeof useUpload>
  send: (report: Report) => Promise<ReportResult>
}

/** Sends reports with their pictures, unless the user has reached the limit. */
export function useReport(list: ReportListName, rule: ReportRule): ReportSender {
  const limit = useReportLimit(list, rule)
  const upload = useUpload()
  /** The last report that was sent without its pictures. Sending it again without them would only duplicate it. */
  let incompleteReport: string | undefined

  async function send({ id, message, files = [], content = message.body }: Report): Promise<ReportResult> {
    if (!limit.canSend(id, content)) return { isSent: false }
    const report = JSON.stringify(message)
    const { stoppedAt, results } = await upload.run(files, FlowTable.common.sendReportWithImages, {
      sendReport({ resList, attachmentsMissing }) {
        if (attachmentsMissing && report === incompleteReport) throw new Cancelled()
        return { mCreateMsgBody: () => ({ ...message, attachments: toAttachments(resList) }) }
      },
    })
    if (stoppedAt) return { isSent: false }
    const areFilesMissing = Boolean(results.attachmentsMissing)
    // Do not count a report whose pictures are missing, so that the user can send it again with them.
    if (areFilesMissing) incompleteReport = report
    else limit.countReport(id, content)
    return { isSent: true, areFilesMissing }
  }

  return { upload, send }
}
