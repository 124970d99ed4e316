import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { matchesSent } from '@/util/matchesSent'
import { encodePathSegment } from '@/util/values'
import { CONFIRM_REORDER, type SimilarRecord } from '../requests/createRequests'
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
        findSimilar: findSimilarPlans,
      })
    },
    async deleteOrderSchedule(payload: ApiActionPayload): Promise<void> {
      const url = `${ApiEndpoints.TASKS_BATCH_PLAN_URL}/${encodePathSegment(payload.id)}`
      const read = () => readPlans({ sid: payload.id })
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

async function readPlans(filter: object): Promise<BatchPlan[]> {
  const options = { url: ApiEndpoints.TASKS_BATCH_PLAN_URL, prefix: 'orderSchedules:', expects: 'rows' } as const
  return (
    await request<BatchPlan[]>({ data: { sort: '-createTime', limit: -1, filter } }, { ...options, ...SILENT_READ })
  ).data
}

/** Finds the plans of the same project. */
async function findSimilarPlans({ prdTask = {}, etCustomerBegin }: BatchPlanBody): Promise<SimilarRecord[]> {
  const { contractID, constructionSite, strengthNo, estimatedVolume } = prdTask
  const plans = await readPlans({ 'prdTask.contractID': contractID })
  const sent = { prdTask: { constructionSite, strengthNo, estimatedVolume }, etCustomerBegin }
  return plans.map((plan) => ({
    createTime: plan.createTime,
    isSame: matchesSent(plan, sent),
    description: `${plan.prdTask?.constructionSite} ${plan.prdTask?.estimatedVolume}方。如需修改，请先删除该计划`,
  }))
}
