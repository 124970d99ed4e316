import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { pathPart } from '@/util/values'
import type { Order } from '../records/order'
import { QUIETLY, settleMove } from '../requests/moves'
import { request, requestFlat } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import { useLoginStore } from './login'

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
      return changeDuty(payload, ApiEndpoints.CUSTOMER_ON_DUTY_URL, 'on duty')
    },
    customerOffDuty(payload: ApiActionPayload): Promise<void> {
      return changeDuty(payload, ApiEndpoints.CUSTOMER_OFF_DUTY_URL, 'off duty')
    },
  },
})

async function changeDuty(payload: ApiActionPayload, base: string, to: 'on duty' | 'off duty'): Promise<void> {
  const id = pathPart(payload.id)
  const url = `${base}/${id}`
  const read = async () => {
    const order = { url: `${ApiEndpoints.PRD_TASK_QUERY_URL}/${id}`, prefix: 'order:', reads: 'record' } as const
    const reply = await request<Order>({}, { ...order, ...QUIETLY })
    const isOnDuty = reply.data.contactMobileNo === useLoginStore().getUserInfo?.mobileNo
    return { reply, state: isOnDuty ? 'on duty' : 'off duty' }
  }
  const seen = to === 'on duty' ? 'off duty' : 'on duty'
  const settle = settleMove<unknown>({ act: url, seen, to, isPlain: true, read })
  await requestFlat(payload, { url, method: 'post', prefix: 'customer:', data: null, settle })
}
