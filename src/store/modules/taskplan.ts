import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { CONFIRM_REORDER } from '../requests/createRequests'
import { DELETED, SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { request, requestRaw } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import type { BatchPlan, BatchPlanBody } from '../records/order'

/** Plans for recurring orders. */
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
        expects: 'rows',
      })
      this.setOrderSchedules({ value: reply.data })
      return reply
    },
    async createOrderSchedule(payload: ApiActionPayload<BatchPlanBody>): Promise<void> {
      await requestRaw(payload, {
        url: ApiEndpoints.TASKS_BATCH_PLAN_URL,
        method: 'post',
        prefix: 'taskplan:',
        confirmResend: CONFIRM_REORDER,
      })
    },
    async deleteOrderSchedule(payload: ApiActionPayload): Promise<void> {
      const url = `${ApiEndpoints.TASKS_BATCH_PLAN_URL}/${encodePathSegment(payload.id)}`
      const read = async () => {
        const data = { filter: { sid: payload.id } }
        const options = { url: ApiEndpoints.TASKS_BATCH_PLAN_URL, prefix: 'orderSchedules:', expects: 'rows' } as const
        return (await request<BatchPlan[]>({ data }, { ...options, ...SILENT_READ })).data
      }
      const findOutcome = findTransitionOutcome({
        seen: 'exists',
        to: DELETED,
        read,
        stateOf: (plans) => (plans.length ? 'exists' : DELETED),
      })
      await requestRaw<unknown>(payload, { url, method: 'delete', prefix: 'orderSchedules:', data: null, findOutcome })
    },
  },
})
