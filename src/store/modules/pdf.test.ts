import { beforeEach, expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useShell } from '@/testing/shell'
import { Abandoned, leaveScreen } from '../requests/context'
import { useAppStore } from './app'
import { useFileStore } from './file'
import { usePdfStore } from './pdf'

const server = useLocalServer()
useShell()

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
const progress = () => {
  const pdf = usePdfStore()
  return pdf.fetchPDFProgressURL({ data: { jobId: pdf.getGeneratePDFJobId ?? '' } })
}

it('waits for a printed document, and forgets it when the next one is refused', async () => {
  const pdf = usePdfStore()
  await pdf.generateTaskDetailPDFJobId(ticket('waybill0001'))
  await progress()
  expect(pdf.getGeneratedPDFInfo?.pdfUrl).toBe('')
  await progress()
  expect(pdf.getGeneratedPDFInfo?.pdfUrl).toContain(`${pdf.getGeneratePDFJobId}.pdf`)

  await expect(pdf.generateTaskDetailPDFJobId(ticket('gone'))).rejects.toThrow()
  expect([pdf.getGeneratePDFJobId, pdf.getGeneratedPDFInfo]).toEqual([null, null])
  expect(useAppStore().getSnackBar.text).toBe('查看货单小票失败！')
  await expect(pdf.generateTaskPDFJobId(ticket('gone'))).rejects.toThrow()
  expect(useAppStore().getSnackBar.text).toBe('订单不存在')
})

it('never takes a late answer about the last document for the next one', async () => {
  const pdf = usePdfStore()
  await pdf.generateTaskDetailPDFJobId(ticket('waybill0001'))
  await progress()
  server.fail({ path: PROGRESS, delay: 50 })
  const late = progress()
  await pdf.generateTaskDetailPDFJobId(ticket('waybill0002'))
  await late
  expect(pdf.getGeneratedPDFInfo).toBeNull()
})

it('forgets a document whose viewer was left before its job was there', async () => {
  const pdf = usePdfStore()
  const late = [pdf.generateTaskDetailPDFJobId(ticket('waybill0001')), pdf.generateTaskDetailPDFJobId(ticket('gone'))]
  leaveScreen()
  for (const job of late) await expect(job).rejects.toThrow(Abandoned)
  expect([pdf.getGeneratePDFJobId, useAppStore().getSnackBar.visible]).toEqual([null, false])
})
