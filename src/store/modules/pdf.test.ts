import { beforeEach, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { Abandoned, leaveScreen } from '../requests/context'
import { useAppStore } from './app'
import { useFileStore } from './file'
import { usePdfStore } from './pdf'

const server = useLocalServer()
useTestStore()

const PROGRESS = '/gateway/print/report/progress'

beforeEach(async () => {
  await signInAs('customer', server)
  await useFileStore().fetchFsToken()
})

const ticket = (sid: string) => ({
  data: {
    templateType: 'PRD_TASK_DETAIL' as const,
    reportType: 'pdf' as const,
    sid,
    fsToken: useFileStore().getFstoken,
    fileName: `${sid}.pdf`,
  },
})
const pollProgress = () => {
  const pdf = usePdfStore()
  return pdf.fetchPDFProgressURL({ data: { jobId: pdf.getGeneratePDFJobId ?? '' } })
}

it('polls until a document is ready, and clears it if the next one is rejected', async () => {
  const pdf = usePdfStore()
  await pdf.generateTaskDetailPDFJobId(ticket('waybill0001'))
  await pollProgress()
  expect(pdf.getGeneratedPDFInfo?.pdfUrl).toBe('')
  await pollProgress()
  expect(pdf.getGeneratedPDFInfo?.pdfUrl).toContain(`${pdf.getGeneratePDFJobId}.pdf`)

  await expect(pdf.generateTaskDetailPDFJobId(ticket('gone'))).rejects.toThrow()
  expect([pdf.getGeneratePDFJobId, pdf.getGeneratedPDFInfo]).toEqual([null, null])
  expect(useAppStore().getSnackBar.text).toBe('查看货单小票失败！')
  await expect(pdf.generateTaskPDFJobId(ticket('gone'))).rejects.toThrow()
  expect(useAppStore().getSnackBar.text).toBe('订单不存在')
})

it('ignores a late progress response for the previous document', async () => {
  const pdf = usePdfStore()
  await pdf.generateTaskDetailPDFJobId(ticket('waybill0001'))
  await pollProgress()
  server.fail({ path: PROGRESS, delay: 50 })
  const late = pollProgress()
  await pdf.generateTaskDetailPDFJobId(ticket('waybill0002'))
  await late
  expect(pdf.getGeneratedPDFInfo).toBeNull()
})

it('discards a print job if the user leaves the viewer before the job has been created', async () => {
  const pdf = usePdfStore()
  const late = [pdf.generateTaskDetailPDFJobId(ticket('waybill0001')), pdf.generateTaskDetailPDFJobId(ticket('gone'))]
  leaveScreen()
  for (const job of late) await expect(job).rejects.toThrow(Abandoned)
  expect([pdf.getGeneratePDFJobId, useAppStore().getSnackBar.visible]).toEqual([null, false])
})
