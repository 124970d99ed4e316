import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import type { QrcodeInfo } from '../records/qrcode'

/** QR codes of waybills and cars. One phone shows the code, and another scans it and looks up the record. */
export const useQrcodeStore = defineStore('qrcode', {
  state: () => ({
    grcode: { data: [] as QrcodeInfo | never[] },
  }),

  getters: {
    getQrcodeInfo: (state) => state.grcode.data,
  },

  actions: {
    setQrcodeInfo({ value }: Value<ApiEnvelope<QrcodeInfo>>): void {
      this.grcode.data = value.data
    },
    /** Returns the code of a record, and creates it if there is none yet. */
    async createQrcode(
      payload: ApiActionPayload<Pick<QrcodeInfo, 'relationResourceId' | 'relationResourceType'>>,
    ): Promise<QrcodeInfo> {
      const reply = await requestQrcode(payload, ApiEndpoints.QRCODE_FIND_AND_CREATE_URL)
      this.setQrcodeInfo({ value: reply })
      return reply.data
    },
    /** Looks up the record of a scanned code. It must have the type that the screen expects. */
    async dispatchQrcode(
      payload: ApiActionPayload<Pick<QrcodeInfo, 'quickResponseCodeID' | 'relationResourceType'> & { action: 'get' }>,
    ): Promise<QrcodeInfo> {
      const reply = await requestQrcode(payload, ApiEndpoints.QRCODE_DISPATCH_URL)
      this.setQrcodeInfo({ value: reply })
      return reply.data
    },
  },
})

/** Counts as reading even if it creates a code, because repeating the request returns the same code. */
function requestQrcode(payload: ApiActionPayload, url: string): Promise<ApiEnvelope<QrcodeInfo>> {
  return request<QrcodeInfo>(payload, { url, method: 'post', prefix: 'qrcode:', expects: 'record', readOnly: true })
}
