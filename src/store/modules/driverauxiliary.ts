import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { appendLocalRows, emptyList, mergeRow, setLocalRows } from '../actions/lists'
import type { AuxiliaryBill } from '../records/auxiliaryBill'
import type { StatisticsRow } from '../records/statistics'
import { SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { request, type RequestOptions } from '../requests/request'
import { RequestError } from '../requests/requestError'
import { storeResponse } from '../requests/storeResponse'
import { requestAll } from '../requests/requestAll'
import { emptySearch, type SearchFilterData } from '../searchData'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'

type Bills = ApiEnvelope<AuxiliaryBill[]>
type BillSearch = SearchFilterData<'state' | 'createTime'>

/** Tasks of mixer drivers other than waybills. */
export const useDriverauxiliaryStore = defineStore('driverauxiliary', {
  state: () => ({
    driverAuxiliarys: emptyList<AuxiliaryBill>(),
    nowAuxiliaryID: '',
    auxiliarybillInfo: null as AuxiliaryBill | null,
    statis: { data: [] as StatisticsRow[] },
    driverAuxiliarySearchData: emptySearch('state', 'createTime') as BillSearch,
  }),

  getters: {
    getAllDriverAuxiliary: (state) => state.driverAuxiliarys.data,
    getDriverAuxiliaryTotal: (state) => state.driverAuxiliarys.total,
    getDriverAuxiliaryOID: (state) => state.nowAuxiliaryID,
    getAuxiliarybillInfo: (state) => state.auxiliarybillInfo ?? undefined,
    getDriverAuxiliaryStatis: (state) => state.statis.data,
    getDriverAuxiliarySearchData: (state) => state.driverAuxiliarySearchData,
  },

  actions: {
    setDriverAuxiliaryOID({ value }: Value<string>): void {
      this.nowAuxiliaryID = value
    },
    setDriverAuxiliarySearchData(search: BillSearch): void {
      this.driverAuxiliarySearchData = search
    },

    setDriverAuxiliarys({ value }: Value<Bills>): void {
      setLocalRows(this.driverAuxiliarys, value.data)
    },
    appendDriverAuxiliarys({ value }: Value<Bills>): void {
      appendLocalRows(this.driverAuxiliarys, value.data)
    },
    fetchDriverAuxiliarysForRefresh(payload: ListPayload): Promise<Bills> {
      return storeResponse(requestBills(payload), this.setDriverAuxiliarys)
    },
    fetchDriverAuxiliarysForAppend(payload: ListPayload): Promise<Bills> {
      return storeResponse(requestBills(payload), this.appendDriverAuxiliarys)
    },

    /** Stores the bill for its detail page, and updates its row in the list. */
    setAuxiliarybillInfo({ data }: ApiEnvelope<AuxiliaryBill>): void {
      this.auxiliarybillInfo = data
      mergeRow(this.driverAuxiliarys.data, data, 'auxiliaryID')
    },
    /** Loads one bill. There is no endpoint for that, so the caller filters the list by id. Takes the first row. */
    async fetchAuxiliarybillByOID(payload: ListPayload): Promise<ApiEnvelope<AuxiliaryBill>> {
      const { data, ...rest } = await requestBills(payload)
      if (!data[0]) throw new RequestError('not found', 'driverAuxiliary:')
      const reply = { ...rest, data: data[0] }
      this.setAuxiliarybillInfo(reply)
      return reply
    },
    startAuxiliarybill(payload: ApiActionPayload): Promise<ApiEnvelope<AuxiliaryBill>> {
      return changeBillState(payload, ApiEndpoints.AUXILIARY_TASKS_START_URL, 'pas_executing')
    },
    finishAuxiliarybill(payload: ApiActionPayload): Promise<ApiEnvelope<AuxiliaryBill>> {
      return changeBillState(payload, ApiEndpoints.AUXILIARY_TASKS_COMPLETE_URL, 'pas_done')
    },

    setDriverAuxiliaryStatis({ value }: Value<StatisticsRow[]>): void {
      this.statis.data = value
    },
    fetchDriverAuxiliaryStatis(payload: ListPayload): Promise<StatisticsRow[]> {
      const options = { url: ApiEndpoints.STATIS_URL, prefix: 'driverAuxiliary:' } as const
      return storeResponse(requestAll(payload, options), this.setDriverAuxiliaryStatis)
    },
  },
})

function requestBills(payload: ListPayload, options?: Pick<RequestOptions, 'forSession' | 'tip'>): Promise<Bills> {
  return request<AuxiliaryBill[]>(payload, {
    url: ApiEndpoints.AUXILIARY_TASKS_URL,
    prefix: 'driverAuxiliary:',
    expects: 'rows',
    ...options,
  })
}

/** Moves a bill to its next state. The user may have opened another bill before the response arrives. */
async function changeBillState(
  payload: ApiActionPayload,
  base: string,
  to: AuxiliaryBill['state'],
): Promise<ApiEnvelope<AuxiliaryBill>> {
  const bills = useDriverauxiliaryStore()
  const { id } = payload
  const url = `${base}/${encodePathSegment(id)}`
  const shownBill = [bills.getAuxiliarybillInfo, ...bills.getAllDriverAuxiliary].find(
    (bill) => bill?.auxiliaryID === id,
  )
  const read = async () => {
    const { data } = await requestBills({ data: { filter: { auxiliaryID: id } } }, SILENT_READ)
    return data[0]
  }
  const updateRow = (bill: AuxiliaryBill) => mergeRow(bills.driverAuxiliarys.data, bill, 'auxiliaryID')
  const reply = await request<AuxiliaryBill>(payload, {
    url,
    method: 'put',
    prefix: 'driverAuxiliary:',
    data: null,
    expects: 'record',
    findOutcome: findTransitionOutcome({
      seen: shownBill?.state,
      to,
      read,
      show: updateRow,
      stateOf: ({ state }) => state,
    }),
  })
  const currentBill = bills.getAuxiliarybillInfo
  if (!currentBill || currentBill.auxiliaryID === payload.id) bills.setAuxiliarybillInfo(reply)
  else updateRow(reply.data)
  return reply
}
