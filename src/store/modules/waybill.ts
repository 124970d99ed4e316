import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { pathPart } from '@/util/values'
import { appendRows, emptyList, mergeRecord, mergeRow, setRows } from '../lists'
import type { StatisticsRow } from '../records/statistics'
import type { UnloadingBody, Waybill, WaybillInfo, WaybillSignBody } from '../records/waybill'
import { request } from '../requests/request'
import { QUIETLY, settleMove } from '../requests/moves'
import { requestAll } from '../requests/requestAll'
import { emptySearch, type SearchFilterData } from '../searchData'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'

type Waybills = ApiEnvelope<Waybill[]>

export interface WaybillSearches {
  customer: SearchFilterData<'state' | 'createTime' | 'checking'>
  driver: SearchFilterData<'state' | 'createTime' | 'checking'>
  pump: SearchFilterData<'state' | 'createTime'>
}

/** The waybills in their lists, and the one in detail. */
export const useWaybillStore = defineStore('waybill', {
  state: () => ({
    /** The list for the user's current role. */
    waybills: emptyList<Waybill>(),
    /** Their trucks wait or load at the plant. */
    waybillsForStandBy: emptyList<Waybill>(),
    /** Their trucks wait or unload at a site. */
    waybillsForSite: emptyList<Waybill>(),
    waybillsForOrder: emptyList<Waybill>(),
    /** Waybills scanned for a check of their volume. */
    waybillsForCheck: emptyList<Waybill>(),
    statis: { data: [] as StatisticsRow[] },
    waybillSearchData: {
      customer: emptySearch('state', 'createTime', 'checking'),
      driver: emptySearch('state', 'createTime', 'checking'),
      pump: emptySearch('state', 'createTime'),
    } as WaybillSearches,
    waybillInfo: { data: noWaybill() },
    /** The waybill that the next detail screen or step works on. */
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
      this.waybillInfo.data = noWaybill()
    },
    setWaybillInfo({ data }: ApiEnvelope<Waybill>): void {
      this.updateWaybillInfo({ value: data })
    },
    updateWaybillInfo({ value }: Value<Partial<Waybill>>): void {
      this.waybillInfo.data = mergeRecord<WaybillInfo>(this.waybillInfo.data, value, 'taskDetailID')
    },
    async fetchWaybillInfo(payload: ApiActionPayload, options?: { tip: boolean }): Promise<ApiEnvelope<Waybill>> {
      const reply = await request<Waybill>(payload, {
        url: withID(ApiEndpoints.PRD_TASK_DETAIL_QUERY_URL, payload),
        prefix: 'waybillInfo:',
        reads: 'record',
        slot: 'waybillInfo',
        failed: () => this.clearWaybillInfo(),
        ...options,
      })
      this.setWaybillInfo(reply)
      return reply
    },

    refreshWaybill({ data }: ApiEnvelope<Waybill>): void {
      mergeRow(this.waybills.data, data, 'taskDetailID')
    },
    /** Reloads one row of the list. */
    async refreshWaybillByOID(payload: ApiActionPayload): Promise<ApiEnvelope<Waybill>> {
      const reply = await request<Waybill>(payload, {
        url: withID(ApiEndpoints.PRD_TASK_DETAIL_QUERY_URL, payload),
        prefix: 'waybill:',
        reads: 'record',
      })
      this.refreshWaybill(reply)
      return reply
    },

    actionsUnloading(payload: ApiActionPayload<UnloadingBody>): Promise<ApiEnvelope<Waybill>> {
      return change(
        payload,
        `${ApiEndpoints.PRD_TASK_DETAIL_ACTION_URL}/unloading`,
        ({ state }) => state,
        'ptds_unloading',
      )
    },
    actionsSign(payload: ApiActionPayload<WaybillSignBody>): Promise<ApiEnvelope<Waybill>> {
      const signed = ({ signVolume }: { signVolume?: number | string | null }) => String(signVolume ?? '')
      return change(payload, ApiEndpoints.APP_PRD_TASK_DETAIL_ACTION_RETURN_URL, signed, signed(payload.data ?? {}))
    },
    async waybillComplete(payload: ApiActionPayload<{ notes: string }>): Promise<void> {
      const url = withID(`${ApiEndpoints.PRD_TASK_DETAIL_ACTION_URL}/complete`, payload)
      const { settle } = lookUp(payload, url, ({ state }) => state, 'ptds_completed')
      await request(payload, { url, method: 'put', prefix: 'driver:', settle })
    },

    setWaybills({ value }: Value<Waybills>): void {
      setRows(this.waybills, value)
    },
    appendWaybills({ value }: Value<Waybills>): void {
      appendRows(this.waybills, value)
    },
    fetchWaybills(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.setWaybills)
    },
    /** Reads waybills for a board that keeps them itself; the store's list stays. */
    readWaybills(payload: ListPayload): Promise<Waybills> {
      return ask(payload)
    },
    fetchWaybillForRefresh(payload: ListPayload): Promise<Waybills> {
      return this.fetchWaybills(payload)
    },
    fetchWaybillForAppend(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.appendWaybills)
    },
    fetchWaybillsForRefreshForDriver(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.setWaybills, withID(ApiEndpoints.PRD_TASK_DETAIL_DRIVER_URL, payload))
    },
    fetchWaybillsForAppendForDriver(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.appendWaybills, withID(ApiEndpoints.PRD_TASK_DETAIL_DRIVER_URL, payload))
    },
    fetchWaybillsForRefreshForCustomer(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.setWaybills, withID(ApiEndpoints.PRD_TASK_DETAIL_CUSTOMER, payload))
    },
    fetchWaybillsForAppendForCustomer(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.appendWaybills, withID(ApiEndpoints.PRD_TASK_DETAIL_CUSTOMER, payload))
    },
    fetchWaybillsForRefreshForPump(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.setWaybills, withID(ApiEndpoints.PRD_TASK_DETAIL_PUMPMAN, payload))
    },
    fetchWaybillsForAppendForPump(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.appendWaybills, withID(ApiEndpoints.PRD_TASK_DETAIL_PUMPMAN, payload))
    },

    setWaybillsForStandBy({ value }: Value<Waybills>): void {
      setRows(this.waybillsForStandBy, value)
    },
    fetchWaybillForStandBy(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.setWaybillsForStandBy)
    },
    setWaybillsForSite({ value }: Value<Waybills>): void {
      setRows(this.waybillsForSite, value)
    },
    fetchWaybillForSite(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.setWaybillsForSite)
    },

    setWaybillsForOrder({ value }: Value<Waybills>): void {
      setRows(this.waybillsForOrder, value)
    },
    appendWaybillsForOrder({ value }: Value<Waybills>): void {
      appendRows(this.waybillsForOrder, value)
    },
    /** All waybills of the order that `id` names. */
    fetchWaybillByOrder(payload: ListPayload): Promise<Waybills> {
      const { id, data } = payload
      const query = { ...data, limit: -1, filter: { ...data?.filter, taskID: id } }
      return ask({ ...payload, data: query }, this.setWaybillsForOrder)
    },

    setWaybillsForCheck({ value }: Value<Waybills>): void {
      setRows(this.waybillsForCheck, value)
    },
    clearWaybillsForCheck(): void {
      this.waybillsForCheck.data.length = 0
    },
    fetchWaybillsForCheck(payload: ListPayload): Promise<Waybills> {
      return ask(payload, this.setWaybillsForCheck)
    },

    setWaybillStatis({ value }: Value<StatisticsRow[]>): void {
      this.statis.data = value
    },
    fetchWaybillStatis(payload: ListPayload): Promise<StatisticsRow[]> {
      return requestAll(payload, { url: ApiEndpoints.STATIS_URL, prefix: 'waybill:' }, this.setWaybillStatis)
    },
  },
})

function noWaybill(): WaybillInfo {
  return { taskDetailID: '', state: '' }
}

async function ask(
  payload: ListPayload,
  commit?: (page: Value<Waybills>) => void,
  url: string = ApiEndpoints.PRD_TASK_DETAIL_QUERY_URL,
): Promise<Waybills> {
  const reply = await request<Waybill[]>(payload, { url, prefix: 'waybill:', reads: 'rows' })
  commit?.({ value: reply })
  return reply
}

/** Reads the value of a waybill that a step changes. */
type Mark = (waybill: Partial<Waybill>) => string | undefined

/** Moves a waybill to its next state. `to` is the new value of what `mark` reads. */
async function change(payload: ApiActionPayload, base: string, mark: Mark, to: string): Promise<ApiEnvelope<Waybill>> {
  const url = withID(base, payload)
  const { settle, show } = lookUp(payload, url, mark, to)
  const reply = await request<Waybill>(payload, { url, method: 'put', prefix: 'waybillInfo:', reads: 'record', settle })
  show(reply)
  return reply
}

/** Finds out after a failed step whether the waybill has taken it. Detail and list show the result, wherever the user is. */
function lookUp(payload: ApiActionPayload, act: string, mark: Mark, to: string) {
  const waybills = useWaybillStore()
  const known = [waybills.getWaybillInfo as Waybill, ...waybills.getAllWaybill]
  const seen = known.find(({ taskDetailID }) => taskDetailID === payload.id)
  return { show, settle: settleMove({ act, seen: seen && mark(seen), to, isPlain: true, read }) }

  async function read() {
    const now = await request<Waybill>(
      {},
      {
        url: withID(ApiEndpoints.PRD_TASK_DETAIL_QUERY_URL, payload),
        prefix: 'waybillInfo:',
        reads: 'record',
        ...QUIETLY,
      },
    )
    show(now)
    return { reply: now, state: mark(now.data) ?? '' }
  }
  function show(now: ApiEnvelope<Waybill>) {
    if (waybills.getWaybillInfo.taskDetailID === payload.id) waybills.updateWaybillInfo({ value: now.data })
    waybills.refreshWaybill(now)
  }
}

function withID(url: string, { id }: ApiActionPayload): string {
  return `${url}/${pathPart(id)}`
}
