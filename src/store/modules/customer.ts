import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { changeDuty } from '../actions/duty'
import type { Order } from '../records/order'
import { SILENT_READ } from '../requests/findOutcome'
import { request } from '../requests/request'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import { useLoginStore } from './login'
import { useOrderStore } from './order'

/** The construction company, whose employees take turns as the contact person of an order. */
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
    fetchCustomerByOID(payload: ApiActionPayload): Promise<ApiEnvelope<object>> {
      const responsePromise = request<object>(payload, {
        url: `${ApiEndpoints.CUSTOMERS_URL}/${encodePathSegment(payload.id)}`,
        prefix: 'customer:',
        expects: 'record',
      })
      return storeResponse(responsePromise, this.setCustomerInfo)
    },

    /** Makes the user the contact person of the order `payload.id`. */
    customerOnDuty(payload: ApiActionPayload): Promise<void> {
      return sendDutyChange(payload, ApiEndpoints.CUSTOMER_ON_DUTY_URL, true)
    },
    customerOffDuty(payload: ApiActionPayload): Promise<void> {
      return sendDutyChange(payload, ApiEndpoints.CUSTOMER_OFF_DUTY_URL, false)
    },
  },
})

async function sendDutyChange(payload: ApiActionPayload, base: string, startsDuty: boolean): Promise<void> {
  const { id } = payload
  await changeDuty<Order>(payload, {
    url: `${base}/${encodePathSegment(id)}`,
    method: 'post',
    prefix: 'customer:',
    startsDuty,
    read: async () => (await useOrderStore().readOrder({ id }, SILENT_READ)).data,
    isUserOnDuty: ({ contactMobileNo }) => contactMobileNo === useLoginStore().getUserInfo?.mobileNo,
  })
}
