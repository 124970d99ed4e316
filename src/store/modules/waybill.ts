import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { appendRows, emptyList, mergeRecord, mergeRow, setRows } from '../actions/lists'
import type { StatisticsRow } from '../records/statistics'
import type { UnloadingBody, Waybill, WaybillInfo, WaybillSignBody } from '../records/waybill'
import { SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { request, type RequestOptions } from '../requests/request'
import { storeResponse } from '../requests/storeResponse'
import { requestAll } from '../requests/requestAll'
import { emptySearch, type SearchFilterData } from '../searchData'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import { useDriverStore } from './driver'

type Waybills = ApiEnvelope<Waybill[]>

export interface WaybillSearches {
  customer: SearchFilterData<'state' | 'createTime' | 'checking'>
  driver: SearchFilterData<'state' | 'createTime' | 'checking'>
  pump: SearchFilterData<'state' | 'createTime'>
}

/** Lists of waybills, and the waybill shown in detail. */
export const useWaybillStore = defineStore('waybill', {
  state: () => ({
    /** The list for the user's current role. */
    waybills: emptyList<Waybill>(),
    /** Waybills whose trucks are waiting or loading at the plant. */
    waybillsForStandBy: emptyList<Waybill>(),
    /** Waybills whose trucks are waiting or unloading at a site. */
    waybillsForSite: emptyList<Waybill>(),
    waybillsForOrder: emptyList<Waybill>(),
    /** The waybill whose volume the user is checking, or all that they have checked in one round of scans. */
    waybillsForCheck: emptyList<Waybill>(),
    statis: { data: [] as StatisticsRow[] },
    waybillSearchData: {
      customer: emptySearch('state', 'createTime', 'checking'),
      driver: emptySearch('state', 'createTime', 'checking'),
      pump: emptySearch('state', 'createTime'),
    } as WaybillSearches,
    waybillInfo: { data: emptyWaybill() },
    /** Id of the waybill that the next detail screen or action uses. */
    nowWaybillID: null as string | null,
  }),

  getters: {
    getAllWaybill: (state) => state.waybills.data,
    getWaybillTotal: (state) => state.waybills.total ?? undefined,
    getWaybillsForStandby: (state) => state.waybillsForStandBy.data,
    getWaybillsForSite: (state) => state.waybillsForSite.data,
    getWaybillsForOrder: (state) => state.waybillsForOrder.data,
    getWaybillsForCheck: (state) => state.waybillsForCheck.data,
    getWaybillStatis: (state) => state.statis.data,
    getWaybillSearchData: (state) => state.waybillSearchData,
    getWaybillInfo: (state) => state.waybillInfo.data,
    getWaybillOID: (state) => state.nowWaybillID ?? undefined,
  },

  actions: {
    setWaybillOID({ taskDetailID }: Pick<Waybill, 'taskDetailID'>): void {
      this.nowWaybillID = taskDetailID
    },
    setWaybillSearchData(searches: WaybillSearches): void {
      this.waybillSearchData = searches
    },

    clearWaybillInfo(): void {
      this.waybillInfo.data = emptyWaybill()
    },
    setWaybillInfo({ data }: ApiEnvelope<Waybill>): void {
      this.updateWaybillInfo({ value: data })
      this.refreshWaybill({ data })
    },
    updateWaybillInfo({ value }: Value<Partial<Waybill>>): void {
      this.waybillInfo.data = mergeRecord<WaybillInfo>(this.waybillInfo.data, value, 'taskDetailID')
    },
    async fetchWaybillInfo(payload: ApiActionPayload): Promise<ApiEnvelope<Waybill>> {
      const reply = await requestWaybill(payload, { slot: 'waybillInfo', onFailure: () => this.clearWaybillInfo() })
      this.setWaybillInfo(reply)
      return reply
    },

    /** Updates a waybill in the driver module and everywhere in this one except in `waybillsForCheck`. */
    updateWaybill(waybill: Partial<Waybill>): void {
      if (this.waybillInfo.data.taskDetailID === waybill.taskDetailID) this.updateWaybillInfo({ value: waybill })
      const lists = [this.waybills, this.waybillsForStandBy, this.waybillsForSite, this.waybillsForOrder]
      for (const { data } of lists) mergeRow(data, waybill, 'taskDetailID')
      useDriverStore().updateDutyMixerWaybill(waybill)
    },
    refreshWaybill({ data }: ApiEnvelope<Waybill>): void {
      mergeRow(this.waybills.data, data, 'taskDetailID')
    },
    /** Reloads one row of the list. */
    async refreshWaybillByOID(payload: ApiActionPayload): Promise<ApiEnvelope<Waybill>> {
      const reply = await requestWaybill(payload, { prefix: 'waybill:' })
      this.refreshWaybill(reply)
      return reply
    },

    /** `seen` is the waybill's state when the driver was asked where to unload. */
    actionsUnloading(payload: ApiActionPayload<UnloadingBody>, seen?: string): Promise<ApiEnvelope<Waybill>> {
      const url = `${ApiEndpoints.PRD_TASK_DETAIL_ACTION_URL}/unloading`
      return changeWaybillState(payload, url, { seen, to: 'ptds_unloading', sent: { pumpID: payload.data?.pumpCarID } })
    },
    /** Signs for the whole load of a waybill, although the URL is named after returns. */
    actionsSign(payload: ApiActionPayload<WaybillSignBody>): Promise<ApiEnvelope<Waybill>> {
      const stateOf = ({ signVolume, returnOp }: Partial<Waybill>) => (signVolume || returnOp ? 'signed' : 'open')
      return changeWaybillState(payload, ApiEndpoints.APP_PRD_TASK_DETAIL_ACTION_RETURN_URL, { to: 'signed', stateOf })
    },
    /** Completes a waybill. Updates the store itself, because the response doesn't contain the waybill. */
    async waybillComplete(payload: ApiActionPayload<{ notes: string }>): Promise<void> {
      const url = withID(`${ApiEndpoints.PRD_TASK_DETAIL_ACTION_URL}/complete`, payload)
      const to = 'ptds_completed'
      await request<unknown>(payload, {
        url,
        method: 'put',
        prefix: 'driver:',
        findOutcome: createFindOutcome(payload, { to }),
      })
      this.updateWaybill({ taskDetailID: String(payload.id), state: to })
    },

    setWaybills({ value }: Value<Waybills>): void {
      setRows(this.waybills, value)
    },
    appendWaybills({ value }: Value<Waybills>): void {
      appendRows(this.waybills, value)
    },
    fetchWaybills(payload: ListPayload): Promise<Waybills> {
      return storeResponse(requestWaybills(payload), this.setWaybills)
    },
    /** Returns waybills without changing the store, for screens that keep their own list. */
    readWaybills(payload: ListPayload): Promise<Waybills> {
      return requestWaybills(payload)
    },
    fetchWaybillForRefresh(payload: ListPayload): Promise<Waybills> {
      return this.fetchWaybills(payload)
    },
    fetchWaybillForAppend(payload: ListPayload): Promise<Waybills> {
      return storeResponse(requestWaybills(payload), this.appendWaybills)
    },
    fetchWaybillsForRefreshForDriver(payload: ListPayload): Promise<Waybills> {
      return storeResponse(
        requestWaybills(payload, withID(ApiEndpoints.PRD_TASK_DETAIL_DRIVER_URL, payload)),
        this.setWaybills,
      )
    },
    fetchWaybillsForAppendForDriver(payload: ListPayload): Promise<Waybills> {
      return storeResponse(
        requestWaybills(payload, withID(ApiEndpoints.PRD_TASK_DETAIL_DRIVER_URL, payload)),
        this.appendWaybills,
      )
    },
    fetchWaybillsForRefreshForCustomer(payload: ListPayload): Promise<Waybills> {
      return storeResponse(
        requestWaybills(payload, withID(ApiEndpoints.PRD_TASK_DETAIL_CUSTOMER, payload)),
        this.setWaybills,
      )
    },
    fetchWaybillsForAppendForCustomer(payload: ListPayload): Promise<Waybills> {
      return storeResponse(
        requestWaybills(payload, withID(ApiEndpoints.PRD_TASK_DETAIL_CUSTOMER, payload)),
        this.appendWaybills,
      )
    },
    fetchWaybillsForRefreshForPump(payload: ListPayload): Promise<Waybills> {
      return storeResponse(
        requestWaybills(payload, withID(ApiEndpoints.PRD_TASK_DETAIL_PUMPMAN, payload)),
        this.setWaybills,
      )
    },
    fetchWaybillsForAppendForPump(payload: ListPayload): Promise<Waybills> {
      return storeResponse(
        requestWaybills(payload, withID(ApiEndpoints.PRD_TASK_DETAIL_PUMPMAN, payload)),
        this.appendWaybills,
      )
    },

    setWaybillsForStandBy({ value }: Value<Waybills>): void {
      setRows(this.waybillsForStandBy, value)
    },
    fetchWaybillForStandBy(payload: ListPayload): Promise<Waybills> {
      return storeResponse(requestWaybills(payload), this.setWaybillsForStandBy)
    },
    setWaybillsForSite({ value }: Value<Waybills>): void {
      setRows(this.waybillsForSite, value)
    },
    fetchWaybillForSite(payload: ListPayload): Promise<Waybills> {
      return storeResponse(requestWaybills(payload), this.setWaybillsForSite)
    },

    setWaybillsForOrder({ value }: Value<Waybills>): void {
      setRows(this.waybillsForOrder, value)
    },
    appendWaybillsForOrder({ value }: Value<Waybills>): void {
      appendRows(this.waybillsForOrder, value)
    },
    /** Loads all waybills of the order `payload.id`. */
    fetchWaybillByOrder(payload: ListPayload): Promise<Waybills> {
      const { id, data } = payload
      const query = { ...data, limit: -1, filter: { ...data?.filter, taskID: id } }
      return storeResponse(requestWaybills({ ...payload, data: query }), this.setWaybillsForOrder)
    },

    setWaybillsForCheck({ value }: Value<Waybills>): void {
      setRows(this.waybillsForCheck, value)
    },
    clearWaybillsForCheck(): void {
      this.waybillsForCheck.data.length = 0
    },
    fetchWaybillsForCheck(payload: ListPayload): Promise<Waybills> {
      return storeResponse(requestWaybills(payload), this.setWaybillsForCheck)
    },

    setWaybillStatis({ value }: Value<StatisticsRow[]>): void {
      this.statis.data = value
    },
    fetchWaybillStatis(payload: ListPayload): Promise<StatisticsRow[]> {
      return storeResponse(
        requestAll(payload, { url: ApiEndpoints.STATIS_URL, prefix: 'waybill:' }),
        this.setWaybillStatis,
      )
    },
  },
})

function emptyWaybill(): WaybillInfo {
  return { taskDetailID: '', state: '' }
}

function requestWaybills(
  payload: ListPayload,
  url: string = ApiEndpoints.PRD_TASK_DETAIL_QUERY_URL,
): Promise<Waybills> {
  return request(payload, { url, prefix: 'waybill:', expects: 'rows' })
}

function requestWaybill(payload: ApiActionPayload, options: Partial<RequestOptions>): Promise<ApiEnvelope<Waybill>> {
  const url = withID(ApiEndpoints.PRD_TASK_DETAIL_QUERY_URL, payload)
  return request(payload, { url, prefix: 'waybillInfo:', expects: 'record', ...options })
}

interface WaybillChange {
  /** The state that the user saw when deciding. The default is the state in the store. */
  seen?: string
  to: string
  /** The sent values, under the field names of `Waybill`. */
  sent?: object
  stateOf?: (waybill: Partial<Waybill>) => string | undefined
}

/** Moves a waybill to its next state and updates it in the store. */
async function changeWaybillState(
  payload: ApiActionPayload,
  base: string,
  change: WaybillChange,
): Promise<ApiEnvelope<Waybill>> {
  const reply = await request<Waybill>(payload, {
    url: withID(base, payload),
    method: 'put',
    prefix: 'waybillInfo:',
    expects: 'record',
    findOutcome: createFindOutcome(payload, change),
  })
  useWaybillStore().updateWaybill(reply.data)
  return reply
}

function createFindOutcome(payload: ApiActionPayload, change: WaybillChange) {
  const waybills = useWaybillStore()
  const dutyWaybill = useDriverStore().getDriverDutyMixerWaybill
  const shownWaybills = [waybills.getWaybillInfo as Waybill, ...waybills.getAllWaybill, dutyWaybill]
  const shown = shownWaybills.find((waybill) => waybill?.taskDetailID === payload.id)
  const { stateOf = ({ state }) => state, seen = shown ? stateOf(shown) : undefined, to, sent = payload.data } = change
  const read = async () => (await requestWaybill({ id: payload.id }, SILENT_READ)).data
  return findTransitionOutcome({ seen, to, sent, read, show: waybills.updateWaybill, stateOf })
}

function withID(url: string, { id }: ApiActionPayload): string {
  return `${url}/${encodePathSegment(id)}`
}
