import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { appendRows, emptyList, setRows } from '../actions/lists'
import type { StatisticsRow } from '../records/statistics'
import { request } from '../requests/request'
import { storeResponse } from '../requests/storeResponse'
import type { ApiEnvelope, ListPayload, Paged, Value } from '../types'

type Page = ApiEnvelope<StatisticsRow[]>
type SummedList = Paged<StatisticsRow> & Pick<Page, 'gatherResult'>

const emptySummedList = (): SummedList => emptyList<StatisticsRow>()

/** Paged statistics of a period, by project or customer. */
export const useStatiswaybillStore = defineStore('statiswaybill', {
  state: () => ({
    /** Deliveries. */
    waybills: emptyList<StatisticsRow>(),
    /** Returned and surplus concrete. */
    returnWaybills: emptySummedList(),
    /** Sites that waited for the next truck. */
    ruptWaybills: emptySummedList(),
    /** Trucks that waited at the site. */
    accumulatedWaybills: emptySummedList(),
    /** The whole response with the sums of returned and surplus concrete. */
    amount: { gatherResult: {} as Partial<ApiEnvelope<object[]>> },
  }),

  getters: {
    getAllStatisWaybill: (state) => state.waybills.data,
    getStatisWaybillTotal: (state) => state.waybills.total ?? undefined,
    getAllReturnWaybill: (state) => state.returnWaybills.data,
    getReturnWaybillTotal: (state) => state.returnWaybills.total ?? undefined,
    getAllRuptWaybill: (state) => state.ruptWaybills.data,
    getRuptWaybillTotal: (state) => state.ruptWaybills.total ?? undefined,
    getRuptWaybillGatherResult: (state) => state.ruptWaybills.gatherResult,
    getAllAccumulatedWaybill: (state) => state.accumulatedWaybills.data,
    getAccumulatedWaybillTotal: (state) => state.accumulatedWaybills.total ?? undefined,
    getAccumulatedWaybillGatherResult: (state) => state.accumulatedWaybills.gatherResult,
    getAmount: (state) => state.amount.gatherResult,
  },

  actions: {
    setWaybills({ value }: Value<Page>): void {
      setRows(this.waybills, value)
    },
    appendWaybills({ value }: Value<Page>): void {
      appendRows(this.waybills, value)
    },
    fetchStatisWaybillsForRefresh(payload: ListPayload): Promise<Page> {
      return storeResponse(requestStatistics(payload), this.setWaybills)
    },
    fetchStatisWaybillsForAppend(payload: ListPayload): Promise<Page> {
      return storeResponse(requestStatistics(payload), this.appendWaybills)
    },

    setReturnWaybills({ value }: Value<Page>): void {
      setSummed(this.returnWaybills, value)
    },
    appendReturnWaybills({ value }: Value<Page>): void {
      appendSummed(this.returnWaybills, value)
    },
    fetchReturnWaybillsForRefresh(payload: ListPayload): Promise<Page> {
      return storeResponse(requestStatistics(payload), this.setReturnWaybills)
    },
    fetchReturnWaybillsForAppend(payload: ListPayload): Promise<Page> {
      return storeResponse(requestStatistics(payload), this.appendReturnWaybills)
    },

    setRuptWaybills({ value }: Value<Page>): void {
      setSummed(this.ruptWaybills, value)
    },
    appendRuptWaybills({ value }: Value<Page>): void {
      appendSummed(this.ruptWaybills, value)
    },
    fetchRuptWaybillsForRefresh(payload: ListPayload): Promise<Page> {
      return storeResponse(requestStatistics(payload), this.setRuptWaybills)
    },
    fetchRuptWaybillsForAppend(payload: ListPayload): Promise<Page> {
      return storeResponse(requestStatistics(payload), this.appendRuptWaybills)
    },

    setAccumulatedWaybills({ value }: Value<Page>): void {
      setSummed(this.accumulatedWaybills, value)
    },
    appendAccumulatedWaybills({ value }: Value<Page>): void {
      appendSummed(this.accumulatedWaybills, value)
    },
    fetchAccumulatedWaybillsForRefresh(payload: ListPayload): Promise<Page> {
      return storeResponse(requestStatistics(payload), this.setAccumulatedWaybills)
    },
    fetchAccumulatedWaybillsForAppend(payload: ListPayload): Promise<Page> {
      return storeResponse(requestStatistics(payload), this.appendAccumulatedWaybills)
    },

    setAmount({ value }: Value<ApiEnvelope<object[]>>): void {
      this.amount.gatherResult = value
    },
    fetchAmount(payload: ListPayload): Promise<ApiEnvelope<object[]>> {
      return storeResponse(
        request<object[]>(payload, { url: ApiEndpoints.PRD_REMAIN_URL, prefix: 'scheduler:' }),
        this.setAmount,
      )
    },
  },
})

function setSummed(list: SummedList, page: Page): void {
  setRows(list, page)
  list.gatherResult = page.gatherResult
}

/** Adds the rows of the next page, and keeps the total and the sums of the first one. */
function appendSummed(list: SummedList, page: Page): void {
  list.data.push(...page.data)
}

function requestStatistics(payload: ListPayload): Promise<Page> {
  return request(payload, { url: ApiEndpoints.STATIS_URL, prefix: 'scheduler:', expects: 'rows' })
}
