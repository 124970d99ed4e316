import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { changeDuty } from '../actions/duty'
import { appendLocalRows, emptyList, mergeRow, setLocalRows, setRows } from '../actions/lists'
import type { PumpCar } from '../records/car'
import type { OrderPumpType } from '../records/order'
import type { PumpTask } from '../records/siteTask'
import type { StatisticsRow } from '../records/statistics'
import { SILENT_READ } from '../requests/findOutcome'
import { request, type RequestOptions } from '../requests/request'
import { requestAll } from '../requests/requestAll'
import { emptySearch, type SearchFilterData } from '../searchData'
import { changeSiteTaskState, readSiteTask } from '../actions/siteTasks'
import { requestStaff } from '../actions/staff'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListQuery, Value } from '../types'
import type { UserRecord } from '../records/user'
import { useLoginStore } from './login'

type Cars = ApiEnvelope<PumpCar[]>
type Tasks = ApiEnvelope<PumpTask[]>
type Staff = ApiEnvelope<UserRecord[]>
type PumpListPayload = ApiActionPayload<ListQuery & { coordsys?: string }>

type TaskSearch = SearchFilterData<'state' | 'createTime'>
type OrderSearch = SearchFilterData<'state' | 'arrangeTime'>

/** One pump of an order, with the ids of its pump car and crew. Ids are empty if none is selected. */
export interface OrderPumpBody {
  taskPumpDetailSid: string
  pumpType: OrderPumpType
  pumpCarSid: string
  pumpmanSids: string[]
  pumpDriverSid: string
}

const PUMP_FILTER = { species: ['scsp_fixed_pump', 'scsp_portable_pump'] }

/** The pump cars, their crews and their tasks. */
export const usePumpStore = defineStore('pump', {
  state: () => ({
    /** `list` collects the rows of all responses until it is cleared. */
    pumps: { ...emptyList<PumpCar>(), list: [] as PumpCar[] },
    pumpmans: emptyList<UserRecord>(),
    pumpdrivers: emptyList<UserRecord>(),
    pumpTasks: emptyList<PumpTask>(),
    myExecutingPumpTasks: emptyList<PumpTask>(),
    pumpCarInfo: null as PumpCar | null,
    nowTaskOID: '',
    pumpTaskInfo: null as PumpTask | null,
    statis: { data: [] as StatisticsRow[] },
    pumpTaskSearchData: emptySearch('state', 'createTime') as TaskSearch,
    pumpScheduleSearchData: {
      scheduler: emptySearch('state', 'arrangeTime') as OrderSearch,
      pump: emptySearch('state', 'arrangeTime') as OrderSearch,
    },
    pumpOrderSearchData: emptySearch('state', 'arrangeTime') as OrderSearch,
  }),

  getters: {
    getAllPumpCars: (state) => state.pumps.data,
    getPumpsList: (state) => state.pumps.list,
    getAllPumpman: (state) => state.pumpmans.data,
    getAllPumpDriver: (state) => state.pumpdrivers.data,
    getAllPumpTask: (state) => state.pumpTasks.data,
    getPumpTaskTotal: (state) => state.pumpTasks.total,
    getMyExecutingPumpTasks: (state) => state.myExecutingPumpTasks.data,
    getMyExecutingPumpTaskTotal: (state) => state.myExecutingPumpTasks.total,
    getPumpCarInfo: (state) => state.pumpCarInfo ?? undefined,
    getPumpTaskOID: (state) => state.nowTaskOID,
    getPumpTaskInfo: (state) => state.pumpTaskInfo ?? undefined,
    getPumpTaskStatis: (state) => state.statis.data,
    getPumpTaskSearchData: (state) => state.pumpTaskSearchData,
    getPumpScheduleSearchData: (state) => state.pumpScheduleSearchData,
    getPumpOrderSearchData: (state) => state.pumpOrderSearchData,
  },

  actions: {
    setPumpTaskSearchData(search: TaskSearch): void {
      this.pumpTaskSearchData = search
    },
    setPumpScheduleSearchData(searches: Record<'scheduler' | 'pump', OrderSearch>): void {
      this.pumpScheduleSearchData = searches
    },
    setPumpOrderSearchData(search: OrderSearch): void {
      this.pumpOrderSearchData = search
    },

    setPumps({ value }: Value<Cars>): void {
      setRows(this.pumps, value)
      this.pumps.list.push(...value.data)
    },
    /** Screens that load pump cars call this when they close, because each response adds to the list. */
    clearPumpList(): void {
      this.pumps.list = []
    },
    /** Loads all pump cars in service. Replaces the caller's filter, but keeps the rest of the query. */
    fetchAllPumpCars(payload: PumpListPayload): Promise<Cars> {
      const responsePromise = request<PumpCar[]>(payload, {
        url: ApiEndpoints.CAR_URL,
        prefix: 'pump:',
        data: { ...payload.data, filter: { ...PUMP_FILTER, 'state@NOT IN': ['scst_disabled'] } },
        expects: 'rows',
      })
      return storeResponse(responsePromise, this.setPumps)
    },
    setPumpCarInfo({ value }: Value<ApiEnvelope<PumpCar>>): void {
      this.pumpCarInfo = value.data
    },
    clearPumpCarInfo(): void {
      this.pumpCarInfo = null
    },
    fetchPumpCarInfo(payload: PumpListPayload): Promise<ApiEnvelope<PumpCar>> {
      const responsePromise = request<PumpCar>(payload, {
        url: `${ApiEndpoints.CAR_URL}/${encodePathSegment(payload.id)}`,
        prefix: 'car:',
        data: { ...payload.data, filter: { ...payload.data?.filter, ...PUMP_FILTER } },
        expects: 'record',
        slot: 'pumpCarInfo',
        onFailure: () => this.clearPumpCarInfo(),
      })
      return storeResponse(responsePromise, this.setPumpCarInfo)
    },

    setPumpman({ value }: Value<Staff>): void {
      setRows(this.pumpmans, value)
    },
    fetchAllPumpman(payload: ApiActionPayload = {}): Promise<Staff> {
      return storeResponse(requestStaff(payload, 'pumpman:', ['pumpman']), this.setPumpman)
    },
    setPumpDriver({ value }: Value<Staff>): void {
      setRows(this.pumpdrivers, value)
    },
    /** Loads the drivers who can be assigned to a pump car, including those of mixer trucks. */
    fetchAllPumpDriver(payload: ApiActionPayload = {}): Promise<Staff> {
      return storeResponse(requestStaff(payload, 'pumpdriver:', ['mixer_driver', 'pump_driver']), this.setPumpDriver)
    },

    setPumpTasks({ value }: Value<Tasks>): void {
      setLocalRows(this.pumpTasks, value.data)
    },
    appendPumpTasks({ value }: Value<Tasks>): void {
      appendLocalRows(this.pumpTasks, value.data)
    },
    async fetchPumpTasksForRefresh(payload: PumpListPayload): Promise<void> {
      this.setPumpTasks({ value: await requestUserTasks(payload, { 'state@NOT IN': ['ppts_scheduling'] }) })
    },
    fetchPumpTasksForAppend(payload: PumpListPayload): Promise<Tasks> {
      return storeResponse(requestUserTasks(payload, { 'state@NOT IN': ['ppts_scheduling'] }), this.appendPumpTasks)
    },
    setMyExecutingPumpTasks({ value }: Value<Tasks>): void {
      setLocalRows(this.myExecutingPumpTasks, value.data)
    },
    fetchMyExecutingPumpTasks(payload: PumpListPayload, options?: Pick<RequestOptions, 'forSession'>): Promise<Tasks> {
      const responsePromise = requestUserTasks(payload, { state: ['ppts_executing'] }, options)
      return storeResponse(responsePromise, this.setMyExecutingPumpTasks)
    },

    setPumpTaskOID(id: string): void {
      this.nowTaskOID = id
    },
    /** Shows the task in detail, and updates its row in the list. */
    setPumpTaskInfo({ value }: Value<ApiEnvelope<PumpTask>>): void {
      this.pumpTaskInfo = value.data
      mergeRow(this.pumpTasks.data, value.data, 'pumpTaskID')
    },
    setPumpTaskState(task: Pick<PumpTask, 'pumpTaskID' | 'state'>): void {
      mergeRow(this.pumpTasks.data, task, 'pumpTaskID')
      if (this.pumpTaskInfo?.pumpTaskID === task.pumpTaskID) Object.assign(this.pumpTaskInfo, task)
    },
    clearPumpTaskInfo(): void {
      this.pumpTaskInfo = null
    },
    fetchPumpTaskByOID(payload: ApiActionPayload, options?: { tip: boolean }): Promise<ApiEnvelope<PumpTask>> {
      const responsePromise = request<PumpTask>(payload, {
        url: `${ApiEndpoints.PRD_PUMP_TASK_URL}/${encodePathSegment(payload.id)}`,
        prefix: 'pump:',
        expects: 'record',
        slot: 'pumpTaskInfo',
        onFailure: () => this.clearPumpTaskInfo(),
        ...options,
      })
      return storeResponse(responsePromise, this.setPumpTaskInfo)
    },
    /** Returns a task without changing the store, even if the user has left the screen. */
    readPumpTask(payload: ApiActionPayload): Promise<PumpTask> {
      return readSiteTask(payload, { tasksUrl: ApiEndpoints.PRD_PUMP_TASK_URL, prefix: 'pump:' })
    },

    setPumpTaskStatis({ value }: Value<StatisticsRow[]>): void {
      this.statis.data = value
    },
    fetchPumpTaskStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      const options = { url: ApiEndpoints.STATIS_URL, prefix: 'pump:' } as const
      return storeResponse(requestAll(payload, options), this.setPumpTaskStatis)
    },

    pumpmanOnDuty(payload: ApiActionPayload): Promise<void> {
      return sendDutyChange(payload, ApiEndpoints.PUMP_PUMPMAN_ON_DUTY_URL, true)
    },
    pumpmanOffDuty(payload: ApiActionPayload): Promise<void> {
      return sendDutyChange(payload, ApiEndpoints.PUMP_PUMPMAN_OFF_DUTY_URL, false)
    },
    startPumpTask(payload: ApiActionPayload): Promise<void> {
      return changeTaskState(payload, ApiEndpoints.PRD_PUMP_TASK_START_URL, 'ppts_executing')
    },
    finishPumpTask(payload: ApiActionPayload): Promise<void> {
      return changeTaskState(payload, ApiEndpoints.PRD_PUMP_TASK_COMPLETE_URL, 'ppts_done')
    },

    async updateOrderPump(payload: ApiActionPayload<OrderPumpBody>): Promise<void> {
      const url = `${ApiEndpoints.PRD_TASK_PUMPS_URL}/${encodePathSegment(payload.id)}`
      await request(payload, { url, method: 'post', prefix: 'orderpump:' })
    },
    /** Sends the scheduled pump tasks of these orders to their crews. */
    async batchPumpTask(payload: ApiActionPayload<{ taskIDs: string[] }>): Promise<void> {
      await request(payload, { url: ApiEndpoints.PRO_PUMP_TASK_BATCH_APPLY_URL, method: 'put', prefix: 'pump:' })
    },
  },
})

function requestUserTasks(
  payload: PumpListPayload,
  condition: ListQuery['filter'],
  options?: Pick<RequestOptions, 'forSession' | 'tip'>,
): Promise<Tasks> {
  return request<PumpTask[]>(payload, {
    url: `${ApiEndpoints.PRD_PUMP_TASK_PUMPMAN_URL}/${encodePathSegment(payload.id)}`,
    prefix: 'pump:',
    data: { ...payload.data, filter: { ...payload.data?.filter, ...condition } },
    expects: 'rows',
    ...options,
  })
}

/** Starts or ends the user's duty on a pump car. Their running tasks show whether they are on duty. */
async function sendDutyChange(payload: ApiActionPayload, base: string, startsDuty: boolean): Promise<void> {
  const { getUserId: id } = useLoginStore()
  await changeDuty<PumpTask[]>(payload, {
    url: `${base}/${encodePathSegment(payload.id)}`,
    prefix: 'pump:',
    startsDuty,
    read: async () => (await requestUserTasks({ id }, { state: ['ppts_executing'] }, SILENT_READ)).data,
    isUserOnDuty: (tasks) => tasks.some((task) => task.pumpCarID === payload.id && task.pumpCarOnDutyPumpmanID === id),
  })
}

function changeTaskState(payload: ApiActionPayload, url: string, to: PumpTask['state']): Promise<void> {
  const tasks = usePumpStore()
  const task = [tasks.getPumpTaskInfo, ...tasks.getAllPumpTask].find((shown) => shown?.pumpTaskID === payload.id)
  return changeSiteTaskState(payload, {
    url,
    tasksUrl: ApiEndpoints.PRD_PUMP_TASK_URL,
    prefix: 'pump:',
    to,
    seen: task?.state,
    show: (state) => tasks.setPumpTaskState({ pumpTaskID: String(payload.id), state }),
  })
}
