import { onBeforeUnmount, ref, type Ref } from 'vue'
import { navigation } from '@/app/navigation'
import { useTimedRefresh } from '@/common/page/useTimedRefresh'
import { ApiEndpoints } from '@/config/endpoints'
import { useFileStore } from '@/store/modules/file'
import { usePdfStore } from '@/store/modules/pdf'
import { Abandoned } from '@/store/requests/context'
import type { RouteParams } from '@/store/screenParams'
import { showAlert } from '@/ui/alert'
import { toWebUrl } from '@/util/browser'

const POLL_INTERVAL_MS = 3000

/**
 * Starts a print job on the server. `url` is empty until the document is ready. If the job fails, shows an error and
 * goes back.
 */
export function usePrintJob({
  type,
  pageName = '',
  taskID = '',
  taskDetailID = '',
}: Partial<RouteParams['pdfviewer']>): {
  url: Readonly<Ref<string>>
} {
  const pdf = usePdfStore()
  const url = ref('')
  let isRunning = false
  let isUnmounted = false
  const poll = useTimedRefresh(fetchProgress, POLL_INTERVAL_MS, () => isRunning)
  onBeforeUnmount(() => (isUnmounted = true))

  if (type === 'task' || type === 'taskDetail') void start()

  async function start(): Promise<void> {
    try {
      await requestJob()
    } catch (error) {
      if (error instanceof Abandoned) return
      if (type === 'task') return closeWithError('任务配比', '查看任务配比失败，可能没有任务配比')
      return closeWithError('货单小票', '查看货单小票失败')
    }
    // Without a job, the page keeps showing that it is loading.
    if (!pdf.getGeneratePDFJobId || isUnmounted) return
    isRunning = true
    await poll()
  }

  async function requestJob(): Promise<void> {
    const common = { reportType: 'pdf', fsToken: await useFileStore().requireFsToken() } as const
    if (isUnmounted) throw new Abandoned()
    if (type === 'task') {
      // The server's template for mix designs is called "mb_5".
      const data = { ...common, templateType: 'mb_5', sid: taskID, fileName: pageName } as const
      return pdf.generateTaskPDFJobId({ data })
    }
    const data = { ...common, templateType: 'PRD_TASK_DETAIL', sid: taskDetailID, fileName: `${pageName}.pdf` } as const
    return pdf.generateTaskDetailPDFJobId({ data })
  }

  async function fetchProgress(): Promise<void> {
    await pdf.fetchPDFProgressURL({ data: { jobId: pdf.getGeneratePDFJobId ?? '' } })
    const { msg, pdfUrl } = pdf.getGeneratedPDFInfo ?? {}
    isRunning = !msg && !pdfUrl
    if (msg) closeWithError('文件预览', msg)
    else if (pdfUrl) showDocument(pdfUrl)
  }

  function showDocument(pdfUrl: string): void {
    url.value = toWebUrl(pdfUrl, ApiEndpoints.PQE_PRINT_REPORT_PROGRESS) ?? ''
    if (!url.value) closeWithError('文件预览', '文件地址无效')
  }

  function closeWithError(title: string, message: string): void {
    if (isUnmounted) return
    showAlert({ title, message, kind: 'error', closesAfter: 1500 })
    navigation.goBack()
  }

  return { url }
}
