import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

/** A code used in records, and its display text. */
interface CodeRefer {
  code: string
  content: string
}

/** The server's code lists, such as pouring methods and stone sizes. */
export const useCodereferStore = defineStore('coderefer', {
  state: () => ({
    codes: [] as CodeRefer[],
    codesPourWay: [] as CodeRefer[],
    codesStoneSize: [] as CodeRefer[],
  }),

  getters: {
    getCodeRefer: (state) => state.codes,
    getCodeReferPourWay: (state) => state.codesPourWay,
    getCodeReferStoneSize: (state) => state.codesStoneSize,
  },

  actions: {
    setCodes({ value }: Value<CodeRefer[]>): void {
      this.codes = value
    },
    setCodesPourWay({ value }: Value<CodeRefer[]>): void {
      this.codesPourWay = value
    },
    setCodesStoneSize({ value }: Value<CodeRefer[]>): void {
      this.codesStoneSize = value
    },

    async fetchCodeRefer(payload: ApiActionPayload): Promise<ApiEnvelope<CodeRefer[]>> {
      const reply = await requestCodes(payload, payload.data)
      this.setCodes({ value: reply.data })
      return reply
    },
    async fetchCodeReferPourWay(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await requestCodes(payload, { type: ['prd_task@pour_way'] })
      this.setCodesPourWay({ value: reply.data })
    },
    async fetchCodeReferStoneSize(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await requestCodes(payload, { type: ['sys_strength@maximum_size'] })
      this.setCodesStoneSize({ value: reply.data })
    },
  },
})

function requestCodes(payload: ApiActionPayload, data: object | undefined): Promise<ApiEnvelope<CodeRefer[]>> {
  return request<CodeRefer[]>(payload, {
    url: ApiEndpoints.CODE_REFER_URL,
    prefix: 'coderefer:',
    data,
    expects: 'rows',
    forSession: true,
  })
}
