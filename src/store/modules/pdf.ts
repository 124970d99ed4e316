import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { pqeRequest } from '../requests/pqeRequest'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

interface PrintJobRequest {
  /** An order's mix design, or a waybill's ticket. */
  templateType: 'mb_5' | 'PRD_TASK_DETAIL'
  reportType: 'pdf'
  /** Id of the order or waybill. */
  sid: string
  /** The print service needs this token to store the document. */
  fsToken: string | undefined
  fileName: string
}

interface PrintJobProgress {
  /** The reason if the job has failed. */
  msg?: string
  /** URL of the document, once it is ready. */
  pdfUrl?: string
}

/** Documents from the print service. A screen starts a job, then polls its progress until the URL is ready. */
export const usePdfStore = defineStore('pdf', {
  state: () => ({
    jobId: null as string | null,
    generatedPDFInfo: null as PrintJobProgress | null,
  }),

  getters: {
    getGeneratePDFJobId: (state) => state.jobId,
    getGeneratedPDFInfo: (state) => state.generatedPDFInfo,
  },

  actions: {
    setJobId({ value }: Value<string | null>): void {
      this.jobId = value
      this.generatedPDFInfo = null
    },
    async generateTaskPDFJobId(payload: ApiActionPayload<PrintJobRequest>): Promise<void> {
      this.setJobId({ value: null })
      this.setJobId({ value: await requestPrintJob(payload, ApiEndpoints.PQE_REPORT_TASK_PDF_JOBID) })
    },
    async generateTaskDetailPDFJobId(payload: ApiActionPayload<PrintJobRequest>): Promise<void> {
      this.setJobId({ value: null })
      const jobId = await requestPrintJob(payload, ApiEndpoints.PQE_REPORT_TASK_DETAIL_PDF_JOBID, '查看货单小票失败！')
      this.setJobId({ value: jobId })
    },

    setGeneratedPDFInfo({ value }: Value<ApiEnvelope<PrintJobProgress>>): void {
      this.generatedPDFInfo = value.data
    },
    async fetchPDFProgressURL(payload: ApiActionPayload<{ jobId: string }>): Promise<void> {
      const reply = await request<PrintJobProgress>(payload, {
        url: ApiEndpoints.PQE_PRINT_REPORT_PROGRESS,
        method: 'post',
        readOnly: true,
        prefix: 'pdf:',
        expects: 'record',
      })
      // A late response may belong to the previous document.
      if (payload.data?.jobId === this.jobId) this.setGeneratedPDFInfo({ value: reply })
    },
  },
})

/** Counts as reading although it starts a job, because it changes no record and can be repeated. */
async function requestPrintJob(
  payload: ApiActionPayload<PrintJobRequest>,
  url: string,
  refusal?: string,
): Promise<string | null> {
  const job = await pqeRequest<{ jobId?: string }>(payload, {
    url,
    prefix: 'pdf:',
    version: '3',
    refusal,
    authorized: true,
    readOnly: true,
  })
  return job?.jobId ?? null
}
