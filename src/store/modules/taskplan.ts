import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { pathPart } from '@/util/values'
import { BOOKED_BEFORE, GONE, QUIETLY, settleMove } from '../requests/sent'
import { request, requestFlat } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import type { BatchPlan, BatchPlanBody } from '../records/order'

export const useTaskplanStore = defineStore('taskplan', {
  state: () => ({
    orderSchedules: { data: [] as BatchPlan[] },
  }),

  getters: {
    getOrderSchedules: (state) => state.orderSchedules.data,
  },

  actions: {
    setOrderSchedules({ value }: Value<BatchPlan[]>): void {
      this.orderSchedules.data = value
    },
    async fetchOrderSchedules(payload: ListPayload): Promise<ApiEnvelope<BatchPlan[]>> {
      const reply = await request<BatchPlan[]>(payload, {
        url: ApiEndpoints.TASKS_BATCH_PLAN_URL,
        prefix: 'orderSchedules:',
        reads: 'rows',
      })
      this.setOrderSchedules({ value: reply.data })
      return reply
    },
    async createOrderSchedule(payload: ApiActionPayload<BatchPlanBody>): Promise<void> {
      await requestFlat(payload, {
        url: ApiEndpoints.TASKS_BATCH_PLAN_URL,
        method: 'post',
        prefix: 'taskplan:',
        creates: BOOKED_BEFORE,
      })
    },
    async deleteOrderSchedule(payload: ApiActionPayload): Promise<void> {
      const url = `${ApiEndpoints.TASKS_BATCH_PLAN_URL}/${pathPart(payload.id)}`
      const read = async () => {
        const data = { filter: { sid: payload.id } }
        const plans = { url: ApiEndpoints.TASKS_BATCH_PLAN_URL, prefix: 'orderSchedules:', reads: 'rows' } as const
        return (await request<BatchPlan[]>({ data }, { ...plans, ...QUIETLY })).data
      }
      const settle = settleMove({ seen: 'kept', to: GONE, read, stateOf: (found) => (found.length ? 'kept' : GONE) })
      await requestFlat<unknown>(payload, { url, method: 'delete', prefix: 'orderSchedules:', data: null, settle })
    },
  },
})
