import { ref, type Ref } from 'vue'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { attachmentsOf } from '@/store/modules/file'
import type { TaskMessage } from '@/store/records/message'
import type { ReportListName } from '@/store/modules/reportLists'
import { useReportLimit, type ReportRule } from './useReportLimit'

interface Report {
  /** The record for which reports are counted. */
  id: string
  message: Partial<TaskMessage>
  /** Pictures and videos as data URLs. */
  files?: string[]
  /** The text by which a repeated report is recognised; by default the message's body. */
  content?: string
}

interface ReportSender {
  /** True while pictures or videos are being uploaded. */
  uploading: Ref<boolean>
  /** Returns whether the server has accepted the report; if not, the user has been told why. */
  send: (report: Report) => Promise<boolean>
}

/** Sends reports with their pictures, unless the user has reached the limit. */
export function useReport(list: ReportListName, rule: ReportRule): ReportSender {
  const limit = useReportLimit(list, rule)
  const uploading = ref(false)

  async function send({ id, message, files = [], content = message.body }: Report): Promise<boolean> {
    if (!limit.admits(id, content)) return false
    uploading.value = files.length > 0
    const { stoppedAt } = await runFlow(FlowTable.common.sendReportWithImages, ({ resList }) => ({
      files,
      mCreateMsgBody: () => ({ ...message, attachments: attachmentsOf(resList) }),
    }))
    uploading.value = false
    if (stoppedAt) return false
    limit.sent(id, content)
    return true
  }

  return { uploading, send }
}
