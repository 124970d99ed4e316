import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { request, type RequestOptions } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import type { TenantInfo } from '../records/plant'

/** The concrete company that the user is signed in to. */
export const useRmcmanufacturerStore = defineStore('rmcmanufacturer', {
  state: () => ({
    rmcmanufacturer: null as ApiEnvelope<TenantInfo> | null,
  }),

  getters: {
    getRmcmanufacturer: (state) => state.rmcmanufacturer?.data,
  },

  actions: {
    setRmcmanufacturer({ value }: Value<ApiEnvelope<TenantInfo>>): void {
      this.rmcmanufacturer = value
    },
    async fetchRmcmanufacturer(
      payload: ApiActionPayload = {},
      options?: Pick<RequestOptions, 'forSession'>,
    ): Promise<void> {
      const reply = await request<TenantInfo>(payload, {
        url: ApiEndpoints.TENANT_INFO_BY_TOKEN_URL,
        prefix: 'rmcmanufacturer:',
        expects: 'record',
        ...options,
      })
      this.setRmcmanufacturer({ value: reply })
    },
  },
})
