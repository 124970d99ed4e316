import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { pathPart } from '@/util/values'
import { request, requestFlat } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

/** The building company, whose people take turns as the contact of an order. */
export const useCustomerStore = defineStore('customer', {
  state: () => ({
    customerInfo: null as ApiEnvelope<object> | null,
  }),

  getters: {
    getCustomerInfo: (state) => state.customerInfo?.data,
  },

  actions: {
    setCustomerInfo({ value }: Value<ApiEnvelope<object>>): void {
      this.customerInfo = value
    },
    async fetchCustomerByOID(payload: ApiActionPayload): Promise<ApiEnvelope<object>> {
      const reply = await request<object>(payload, {
        url: `${ApiEndpoints.CUSTOMERS_URL}/${pathPart(payload.id)}`,
        prefix: 'customer:',
        reads: 'record',
      })
      this.setCustomerInfo({ value: reply })
      return reply
    },

    /** Makes the user the contact of an order; the payload's id is the order's. */
    customerOnDuty(payload: ApiActionPayload): Promise<void> {
      return changeDuty(payload, ApiEndpoints.CUSTOMER_ON_DUTY_URL)
    },
    customerOffDuty(payload: ApiActionPayload): Promise<void> {
      return changeDuty(payload, ApiEndpoints.CUSTOMER_OFF_DUTY_URL)
    },
  },
})

async function changeDuty(payload: ApiActionPayload, url: string): Promise<void> {
  await requestFlat(payload, {
    url: `${url}/${pathPart(payload.id)}`,
    method: 'post',
    prefix: 'customer:',
    data: null,
  })
}
