import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { emptyList, replaceRows, setRows } from '../actions/lists'
import type { Project } from '../records/project'
import type { InventoryRecord, StatisticsRow, VehicleStatisticsRow } from '../records/statistics'
import { request } from '../requests/request'
import { requestAll } from '../requests/requestAll'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'

interface CustomerRow {
  customerID: string
  name: string
  contractNo?: string
}

type Vehicles = ApiEnvelope<VehicleStatisticsRow[]>
type Projects = ApiEnvelope<Project[]>
type Customers = ApiEnvelope<CustomerRow[]>
type Sums = Record<string, number>
type Rows<T> = Value<T[]>

const noRows = () => ({ data: [] as StatisticsRow[] })

/**
 * The plant's statistics by period, its stock and its trips. Several screens share this state. Callers should use the
 * returned rows, or read the state as soon as their request has finished.
 */
export const useStatisschedulerStore = defineStore('statisscheduler', {
  state: () => ({
    /** The totals of a whole day, month or year, in the first row. */
    statis: noRows(),
    /** Usually by hour. */
    todaystatis: noRows(),
    yesterdaystatis: noRows(),
    lastYearTodayStatis: noRows(),
    /** Usually by day. */
    tendaystatis: noRows(),
    monthstatis: noRows(),
    /** By month. */
    yearstatis: noRows(),
    yearstatisForLastYear: noRows(),
    stockstatis: { data: [] as InventoryRecord[] },
    vehicles: { ...emptyList<VehicleStatisticsRow>(), gatherResult: {} as Sums | null },
    /** The projects and customers that the rows of a list belong to. */
    projects: null as Projects | null,
    customers: null as Customers | null,
  }),

  getters: {
    getSchedulerStatis: (state) => state.statis.data,
    getSchedulerTodayStatis: (state) => state.todaystatis.data,
    getSchedulerYesterdayStatis: (state) => state.yesterdaystatis.data,
    getSchedulerLastYearTodayStatis: (state) => state.lastYearTodayStatis.data,
    getSchedulerTendayStatis: (state) => state.tendaystatis.data,
    getSchedulerMonthStatis: (state) => state.monthstatis.data,
    getSchedulerYearStatis: (state) => state.yearstatis.data,
    getSchedulerYearStatisForLastYear: (state) => state.yearstatisForLastYear.data,
    getStockStatis: (state) => state.stockstatis.data,
    getAllVehicle: (state) => state.vehicles.data,
    getVehicleTotal: (state) => state.vehicles.total ?? undefined,
    getVehicleGatherResult: (state) => state.vehicles.gatherResult ?? undefined,
    batchGetProjects: (state) => state.projects?.data,
    batchGetCustomers: (state) => state.customers?.data,
  },

  actions: {
    setSchedulerStatis({ value }: Rows<StatisticsRow>): void {
      replaceRows(this.statis.data, value)
    },
    fetchSchedulerStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestPeriodStatistics(payload), this.setSchedulerStatis)
    },
    setSchedulerTodayStatis({ value }: Rows<StatisticsRow>): void {
      replaceRows(this.todaystatis.data, value)
    },
    fetchSchedulerTodayStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestPeriodStatistics(payload), this.setSchedulerTodayStatis)
    },
    setSchedulerYesterdayStatis({ value }: Rows<StatisticsRow>): void {
      replaceRows(this.yesterdaystatis.data, value)
    },
    fetchSchedulerYesterdayStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestPeriodStatistics(payload), this.setSchedulerYesterdayStatis)
    },
    setSchedulerLastYearTodayStatis({ value }: Rows<StatisticsRow>): void {
      replaceRows(this.lastYearTodayStatis.data, value)
    },
    fetchSchedulerLastYearTodayStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestPeriodStatistics(payload), this.setSchedulerLastYearTodayStatis)
    },
    setSchedulerTendayStatis({ value }: Rows<StatisticsRow>): void {
      replaceRows(this.tendaystatis.data, value)
    },
    fetchSchedulerTendayStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestPeriodStatistics(payload), this.setSchedulerTendayStatis)
    },
    setSchedulerMonthStatis({ value }: Rows<StatisticsRow>): void {
      replaceRows(this.monthstatis.data, value)
    },
    fetchSchedulerMonthStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestPeriodStatistics(payload), this.setSchedulerMonthStatis)
    },
    setSchedulerYearStatis({ value }: Rows<StatisticsRow>): void {
      replaceRows(this.yearstatis.data, value)
    },
    fetchSchedulerYearStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestPeriodStatistics(payload), this.setSchedulerYearStatis)
    },
    setSchedulerYearStatisForLastYear({ value }: Rows<StatisticsRow>): void {
      replaceRows(this.yearstatisForLastYear.data, value)
    },
    fetchSchedulerYearStatisForLastYear(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      return storeResponse(requestPeriodStatistics(payload), this.setSchedulerYearStatisForLastYear)
    },

    setStockStatis({ value }: Rows<InventoryRecord>): void {
      replaceRows(this.stockstatis.data, value)
    },
    fetchStockStatis(payload: ApiActionPayload = {}): Promise<InventoryRecord[]> {
      return storeResponse(
        requestAll(payload, { url: ApiEndpoints.INVENTORY_URL, prefix: 'StockStatis:' }),
        this.setStockStatis,
      )
    },

    setVehicles({ value }: Value<Vehicles>): void {
      setRows(this.vehicles, value)
      this.vehicles.gatherResult = value.gatherResult ?? null
    },
    /** Keeps the total and the sums of the first page. */
    appendVehicles({ value }: Rows<VehicleStatisticsRow>): void {
      this.vehicles.data.push(...value)
    },
    fetchVehiclesForRefresh(payload: ListPayload): Promise<Vehicles> {
      return storeResponse(requestVehicles(payload), this.setVehicles)
    },
    async fetchVehiclesForAppend(payload: ListPayload): Promise<Vehicles> {
      const reply = await requestVehicles(payload)
      this.appendVehicles({ value: reply.data })
      return reply
    },

    setProjects({ value }: Value<Projects>): void {
      this.projects = value
    },
    batchFetchProjectsByOIDs(payload: ListPayload): Promise<Projects> {
      const responsePromise = request<Project[]>(payload, {
        url: ApiEndpoints.PROJECTS_URL,
        prefix: 'project:',
        expects: 'rows',
      })
      return storeResponse(responsePromise, this.setProjects)
    },
    setCustomers({ value }: Value<Customers>): void {
      this.customers = value
    },
    batchFetchCustomersByOIDs(payload: ListPayload): Promise<Customers> {
      const responsePromise = request<CustomerRow[]>(payload, {
        url: ApiEndpoints.CUSTOMERS_URL,
        prefix: 'customer:',
        expects: 'rows',
      })
      return storeResponse(responsePromise, this.setCustomers)
    },
  },
})

function requestPeriodStatistics(payload: ApiActionPayload): Promise<StatisticsRow[]> {
  return requestAll(payload, { url: ApiEndpoints.STATIS_URL, prefix: 'scheduler:' })
}

function requestVehicles(payload: ListPayload): Promise<Vehicles> {
  return request<VehicleStatisticsRow[]>(payload, {
    url: ApiEndpoints.STATIS_WAYBILLS_URL,
    prefix: 'scheduler:',
    expects: 'rows',
  })
}
