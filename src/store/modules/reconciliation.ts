import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { dayFromToday } from '@/util/dateUtil'
import { LocalStore } from '@/util/localStore'
import type { CheckParty, ReconciliationResult, WaybillCheck } from '../records/waybill'
import { pqeReply, pqeRequest, type PqeEnvelope } from '../requests/pqeRequest'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, Value } from '../types'

/** The site, the salesman and the plant each check the volume on a signed waybill. This store saves the results. */
export const useReconciliationStore = defineStore('reconciliation', {
  state: () => ({
    /** The waybills that the user has checked in the current round of scans. Kept for the day if the app restarts. */
    waybillReconciliationIDs: restoreTodaysIDs(),
    /** The results of checking one waybill. */
    taskDetail: null as PqeEnvelope<ReconciliationResult> | null,
  }),

  getters: {
    getWaybillReconciliationIDs: (state) => state.waybillReconciliationIDs,
    getTaskDetailInfo: (state) => state.taskDetail ?? undefined,
  },

  actions: {
    setWaybillReconciliationIDs({ waybillReconciliationIDs }: { waybillReconciliationIDs: string[] }): void {
      this.waybillReconciliationIDs = [...waybillReconciliationIDs]
      LocalStore.set('reconciledWaybills', JSON.stringify({ day: dayFromToday(), ids: waybillReconciliationIDs }))
    },
    /** Adds a waybill to today's round. If the app was open overnight, this drops yesterday's waybills. */
    addWaybillReconciliationID(id: string): void {
      this.setWaybillReconciliationIDs({ waybillReconciliationIDs: [...new Set([...restoreTodaysIDs(), id])] })
    },

    /** Records one party's check of a waybill. */
    async createTaskDetail(payload: ApiActionPayload<WaybillCheck>): Promise<void> {
      await pqeRequest(payload, {
        url: ApiEndpoints.PQE_CREATE_TASK_DETAIL_CHECK_URL,
        prefix: 'reconciliation:',
        scope: 'tenant',
      })
    },

    setTaskDetailInfo({ value }: Value<PqeEnvelope<ReconciliationResult>>): void {
      this.taskDetail = value
    },
    /** Loads each party's result of checking a waybill. */
    fetchTaskDetailInfo(
      payload: ApiActionPayload<{ type: CheckParty; prdTaskDetailSid: string }>,
    ): Promise<PqeEnvelope<ReconciliationResult>> {
      const responsePromise = pqeReply<ReconciliationResult>(payload, {
        url: ApiEndpoints.PQE_QUERY_PRD_TASK_DETAIL_INFO_URL,
        prefix: 'reconciliation:',
        scope: 'tenant',
        tip: 'refusals',
        authorized: true,
        readOnly: true,
      })
      return storeResponse(responsePromise, this.setTaskDetailInfo)
    },
  },
})

function restoreTodaysIDs(): string[] {
  const saved = LocalStore.readJson('reconciledWaybills', isSavedRound)
  return saved?.day === dayFromToday() ? saved.ids : []
}

function isSavedRound(value: unknown): value is { day: string; ids: string[] } {
  return typeof value === 'object' && value !== null && 'ids' in value && Array.isArray(value.ids)
}
