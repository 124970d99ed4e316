import { FlowTable } from '@/flow/flowTable'
import { toAttachments } from '@/store/modules/file'
import type { TaskMessage } from '@/store/records/message'
import type { ReportListName } from '@/store/modules/reportLists'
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

interface ReportSender {
  upload: ReturnType<typeof useUpload>
  /**
   * Returns whether the server has accepted the report. If not, the user has been told why, or has cancelled the upload.
   */
  send: (report: Report) => Promise<boolean>
}

/** Sends reports with their pictures, unless the user has reached the limit. */
export function useReport(list: ReportListName, rule: ReportRule): ReportSender {
  const limit = useReportLimit(list, rule)
  const upload = useUpload()

  async function send({ id, message, files = [], content = message.body }: Report): Promise<boolean> {
    if (!limit.canSend(id, content)) return false
    const { stoppedAt, results } = await upload.run(files, FlowTable.common.sendReportWithImages, {
      sendReport: ({ resList }) => ({
        mCreateMsgBody: () => ({ ...message, attachments: toAttachments(resList) }),
      }),
    })
    if (stoppedAt) return false
    // Do not count a report whose pictures are missing, so that the user can send it again with them.
    if (!results.attachmentsMissing) limit.countReport(id, content)
    return true
  }

  return { upload, send }
}
