import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { pqeRequest } from '../requests/pqeRequest'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

interface PrintJobRequest {
  /** An order's mix design, or a waybill's ticket. */
  templateType: 'mb_5' | 'PRD_TASK_DETAIL'
  reportType: 'pdf'
  /** The order or the waybill. */
  sid: string
  /** With this token, the service can store the document. */
  fsToken: string | undefined
  fileName: string
}

interface PrintJobProgress {
  /** Why the job failed. */
  msg?: string
  /** The document, once there is one. */
  pdfUrl?: string
}

/** Documents from the print service: a screen asks for a job, then for its progress until there is an address. */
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
      // A late answer may be about the previous document.
      if (payload.data?.jobId === this.jobId) this.setGeneratedPDFInfo({ value: reply })
    },
  },
})

async function requestPrintJob(
  payload: ApiActionPayload<PrintJobRequest>,
  url: string,
  refusal?: string,
): Promise<string | null> {
  // Without a job, the viewer itself leads back.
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
