import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { appendLocalRows, emptyList, mergeRow, setLocalRows, setRows } from '../actions/lists'
import type { PipeMeasurements, PipeTask } from '../records/siteTask'
import type { StatisticsRow } from '../records/statistics'
import { request } from '../requests/request'
import { requestAll } from '../requests/requestAll'
import { emptySearch, type SearchFilterData } from '../searchData'
import { changeSiteTaskState, readSiteTask } from '../actions/siteTasks'
import { requestStaff } from '../actions/staff'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import type { UserRecord } from '../records/user'

type Tasks = ApiEnvelope<PipeTask[]>
type Staff = ApiEnvelope<UserRecord[]>

type TaskSearch = SearchFilterData<'state' | 'type' | 'createTime'>
type OrderSearch = SearchFilterData<'state' | 'arrangeTime'>

/** The pipe crews and their tasks. */
export const usePipeStore = defineStore('pipe', {
  state: () => ({
    pipemans: emptyList<UserRecord>(),
    pipeTasks: emptyList<PipeTask>(),
    pipeTasksByOrderID: emptyList<PipeTask>(),
    nowTaskOID: '',
    pipeTaskInfo: null as PipeTask | null,
    statis: { data: [] as StatisticsRow[] },
    pipeScheduleSearchData: emptySearch('state', 'arrangeTime') as OrderSearch,
    pipeTaskSearchData: emptySearch('state', 'type', 'createTime') as TaskSearch,
    pipeOrderSearchData: emptySearch('state', 'arrangeTime') as OrderSearch,
  }),

  getters: {
    getAllPipeman: (state) => state.pipemans.data,
    getAllPipeTask: (state) => state.pipeTasks.data,
    getPipeTaskTotal: (state) => state.pipeTasks.total,
    getAllPipeTaskByOrderID: (state) => state.pipeTasksByOrderID.data,
    getPipeTaskOID: (state) => state.nowTaskOID,
    getPipeTaskInfo: (state) => state.pipeTaskInfo ?? undefined,
    getPipeTaskStatis: (state) => state.statis.data,
    getPipeScheduleSearchData: (state) => state.pipeScheduleSearchData,
    getPipeTaskSearchData: (state) => state.pipeTaskSearchData,
    getPipeOrderSearchData: (state) => state.pipeOrderSearchData,
  },

  actions: {
    setPipeScheduleSearchData(search: OrderSearch): void {
      this.pipeScheduleSearchData = search
    },
    setPipeTaskSearchData(search: TaskSearch): void {
      this.pipeTaskSearchData = search
    },
    setPipeOrderSearchData(search: OrderSearch): void {
      this.pipeOrderSearchData = search
    },

    setPipeman({ value }: Value<Staff>): void {
      setRows(this.pipemans, value)
    },
    fetchAllPipeman(payload: ApiActionPayload = {}): Promise<Staff> {
      return storeResponse(requestStaff(payload, 'pipeman:', ['plumber']), this.setPipeman)
    },

    setPipeTasks({ value }: Value<Tasks>): void {
      setLocalRows(this.pipeTasks, value.data)
    },
    appendPipeTasks({ value }: Value<Tasks>): void {
      appendLocalRows(this.pipeTasks, value.data)
    },
    async fetchPipeTasksForRefresh(payload: ListPayload): Promise<void> {
      this.setPipeTasks({ value: await requestUserTasks(payload) })
    },
    fetchPipeTasksForAppend(payload: ListPayload): Promise<Tasks> {
      return storeResponse(requestUserTasks(payload), this.appendPipeTasks)
    },
    setPipeTasksByOrderID({ value }: Value<Tasks>): void {
      setLocalRows(this.pipeTasksByOrderID, value.data)
    },
    async fetchPipeTasksByOrderID(payload: ListPayload): Promise<void> {
      const url = ApiEndpoints.PRD_PIPE_TASK_URL
      this.setPipeTasksByOrderID({
        value: await request<PipeTask[]>(payload, { url, prefix: 'pipe:', expects: 'rows' }),
      })
    },

    setPipeTaskOID(id: string): void {
      this.nowTaskOID = id
    },
    /** Shows the task in detail, and updates its row in the list. */
    setPipeTaskInfo({ value }: Value<ApiEnvelope<PipeTask>>): void {
      this.pipeTaskInfo = value.data
      mergeRow(this.pipeTasks.data, value.data, 'pipeTaskID')
    },
    setPipeTaskState(task: Pick<PipeTask, 'pipeTaskID' | 'state'>): void {
      mergeRow(this.pipeTasks.data, task, 'pipeTaskID')
      if (this.pipeTaskInfo?.pipeTaskID === task.pipeTaskID) Object.assign(this.pipeTaskInfo, task)
    },
    clearPipeTaskInfo(): void {
      this.pipeTaskInfo = null
    },
    fetchPipeTaskByOID(payload: ApiActionPayload, options?: { tip: boolean }): Promise<ApiEnvelope<PipeTask>> {
      const responsePromise = request<PipeTask>(payload, {
        url: `${ApiEndpoints.PRD_PIPE_TASK_URL}/${encodePathSegment(payload.id)}`,
        prefix: 'pipe:',
        expects: 'record',
        slot: 'pipeTaskInfo',
        onFailure: () => this.clearPipeTaskInfo(),
        ...options,
      })
      return storeResponse(responsePromise, this.setPipeTaskInfo)
    },
    /** Returns a task without changing the store, even if the user has left the screen. */
    readPipeTask(payload: ApiActionPayload): Promise<PipeTask> {
      return readSiteTask(payload, { tasksUrl: ApiEndpoints.PRD_PIPE_TASK_URL, prefix: 'pipe:' })
    },

    setPipeTaskStatis({ value }: Value<StatisticsRow[]>): void {
      this.statis.data = value
    },
    fetchPipeTaskStatis(payload: ApiActionPayload): Promise<StatisticsRow[]> {
      const options = { url: ApiEndpoints.STATIS_URL, prefix: 'pipe:' } as const
      return storeResponse(requestAll(payload, options), this.setPipeTaskStatis)
    },

    startPipeTask(payload: ApiActionPayload): Promise<void> {
      return changeTaskState(payload, ApiEndpoints.PRD_PIPE_TASK_START_URL, 'ppts_executing')
    },
    /** Completes a task. `data` holds the measurements of pipes that were laid in advance. */
    finishPipeTask(payload: ApiActionPayload<PipeMeasurements>): Promise<void> {
      return changeTaskState(payload, ApiEndpoints.PRD_PIPE_TASK_COMPLETE_URL, 'ppts_done')
    },
    modifyPipeTask(payload: ApiActionPayload<Required<Pick<PipeTask, 'pipemans'>>>): Promise<void> {
      return updateTask(payload, ApiEndpoints.PRD_PIPE_TASK_URL)
    },
  },
})

function requestUserTasks(payload: ListPayload): Promise<Tasks> {
  return request<PipeTask[]>(payload, {
    url: `${ApiEndpoints.PRD_PIPE_TASK_PIPEMAN_URL}/${encodePathSegment(payload.id)}`,
    prefix: 'pipe:',
    data: { ...payload.data, filter: { ...payload.data?.filter, 'state@NOT IN': ['ppts_scheduling'] } },
    expects: 'rows',
  })
}

async function updateTask(payload: ApiActionPayload, url: string): Promise<void> {
  await request(payload, { url: `${url}/${encodePathSegment(payload.id)}`, method: 'put', prefix: 'pipe:' })
}

function changeTaskState(payload: ApiActionPayload, url: string, to: PipeTask['state']): Promise<void> {
  const tasks = usePipeStore()
  const task = [tasks.getPipeTaskInfo, ...tasks.getAllPipeTask].find((shown) => shown?.pipeTaskID === payload.id)
  return changeSiteTaskState(payload, {
    url,
    tasksUrl: ApiEndpoints.PRD_PIPE_TASK_URL,
    prefix: 'pipe:',
    to,
    seen: task?.state,
    show: (state) => tasks.setPipeTaskState({ pipeTaskID: String(payload.id), state }),
  })
}
