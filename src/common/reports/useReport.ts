import { ref, type Ref } from 'vue'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { attachmentsOf } from '@/store/modules/file'
import type { TaskMessage } from '@/store/modules/message'
import type { ReportListName } from '@/store/modules/reportLists'
import { useReportLimit, type ReportRule } from './useReportLimit'

interface Report {
  /** The record for which reports are counted. */
  id: string
  message: Partial<TaskMessage>
  /** Pictures and videos as data URLs. */
  files?: string[]
  /** What a repeated report is known by; its text when absent. */
  content?: string
}

interface ReportSender {
  /** Pictures or videos are on their way. */
  uploading: Ref<boolean>
  /** Whether the server has taken the report; if not, the user knows why. */
  send: (report: Report) => Promise<boolean>
}

/** Sends reports with their pictures, within the limit. */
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
