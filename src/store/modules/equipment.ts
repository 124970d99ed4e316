import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import type { RepairCause, RepairState, RepairListMode } from '@/config/vocabulary/repairs'
import { emptyList, mergeRow, replaceRows, setRows } from '../actions/lists'
import type { EquipmentDevice, PatrolRecord, RepairTask } from '../records/repair'
import { DELETED, SILENT_READ, findTransitionOutcome, type FindOutcome } from '../requests/findOutcome'
import { request, type RequestOptions } from '../requests/request'
import { pqeRequest, pqeRows } from '../requests/pqeRequest'
import { emptySearch, type SearchFilterData } from '../searchData'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import type { UserRecord } from '../records/user'

export type RepairSearch = SearchFilterData<'state' | 'type' | 'createTime'>
type Searches = Record<RepairListMode, RepairSearch>
type Page<T> = ApiEnvelope<T[]>

export interface RepairQuery {
  deviceMaintainNo: string
  stateList: string[]
  /** Filters waiting repairs: "1" for those that lack a repairman or an inspector, "2" for those that have both. */
  isArrange?: '1' | '2'
  maintainTypeList: string[]
  startDate?: string
  endDate?: string
  /** Ids of the user who requested the repair, of the repairman and of the inspector. */
  maintainUserId?: string
  serviceUserId?: string
  auditUserId?: string
}

interface RepairRequest {
  deviceSid: string
  /** Mobile number of the user who sends the request. */
  maintainUserMobile?: string
  maintainType: RepairCause
  maintainPart: string
  remark: string | null
}

const emptyRepairSearch = (): RepairSearch => emptySearch('state', 'type', 'createTime')

/** Repairs of the plant's devices, and patrols. */
export const useEquipmentStore = defineStore('equipment', {
  state: () => ({
    repairTasks: emptyList<RepairTask>(),
    repairManageSearchData: {
      repairmanage: emptyRepairSearch(),
      repairapply: emptyRepairSearch(),
      repairservice: emptyRepairSearch(),
      repaircheck: emptyRepairSearch(),
      repairschedule: emptyRepairSearch(),
    } as Searches,
    repairTaskInfo: null as RepairTask | null,
    /** Number of the repair that was opened last. */
    nowRepairNo: '',
    deviceList: { data: [] as EquipmentDevice[] },
    repairmans: emptyList<UserRecord>(),
    checkmans: emptyList<UserRecord>(),
    patrolProjects: emptyList<PatrolRecord>(),
    patrolTasks: emptyList<PatrolRecord>(),
  }),

  getters: {
    getAllRepairTasks: (state) => state.repairTasks.data,
    getRepairTasksTotal: (state) => state.repairTasks.total ?? undefined,
    getRepairManageSearchData: (state) => state.repairManageSearchData,
    getRepairTaskInfo: (state) => state.repairTaskInfo ?? undefined,
    getRepairNo: (state) => state.nowRepairNo,
    getDeviceList: (state) => state.deviceList.data,
    getAllRepairman: (state) => state.repairmans.data,
    getAllCheckman: (state) => state.checkmans.data,
    getAllPatrolProjects: (state) => state.patrolProjects.data,
    getPatrolProjectsTotal: (state) => state.patrolProjects.total ?? undefined,
    getAllPatrolTasks: (state) => state.patrolTasks.data,
    getPatrolTasksTotal: (state) => state.patrolTasks.total ?? undefined,
  },

  actions: {
    setRepairManageSearchData(searches: Searches): void {
      this.repairManageSearchData = searches
    },

    setRepairTasks({ value }: Value<Page<RepairTask>>): void {
      setRows(this.repairTasks, value)
    },
    fetchRepairTasksForRefresh(payload: ApiActionPayload<RepairQuery>): Promise<Page<RepairTask>> {
      return storeResponse(requestRepairs(payload), this.setRepairTasks)
    },
    appendRepairTasks({ value }: Value<Page<RepairTask>>): void {
      this.repairTasks.data.push(...value.data)
    },
    fetchRepairTasksForAppend(payload: ApiActionPayload<RepairQuery>): Promise<Page<RepairTask>> {
      return storeResponse(requestRepairs(payload), this.appendRepairTasks)
    },

    setRepairNo(deviceMaintainNo: string): void {
      this.nowRepairNo = deviceMaintainNo
    },
    setRepairTaskInfo({ value }: Value<RepairTask | null>): void {
      this.repairTaskInfo = value
      if (value) mergeRow(this.repairTasks.data, value, 'sid')
    },
    /** Updates a repair's state, both in the list and on the repair's own page. */
    setRepairState(repair: Pick<RepairTask, 'sid' | 'state'>): void {
      mergeRow(this.repairTasks.data, repair, 'sid')
      if (this.repairTaskInfo?.sid === repair.sid) Object.assign(this.repairTaskInfo, repair)
    },
    removeRepairTask(sid: string): void {
      this.repairTasks.data = this.repairTasks.data.filter((task) => task.sid !== sid)
      if (this.repairTaskInfo?.sid === sid) this.repairTaskInfo = null
    },
    /** Loads the repair with exactly this number. The service also returns longer numbers that contain it. */
    async fetchRepairTaskInfo(payload: ApiActionPayload<{ deviceMaintainNo: string }>): Promise<void> {
      const { data } = await requestRepairs(payload, { slot: 'repairTask' })
      const requestedNo = payload.data?.deviceMaintainNo
      this.setRepairTaskInfo({ value: data.find(({ deviceMaintainNo }) => deviceMaintainNo === requestedNo) ?? null })
    },
    /** Returns a repair without changing the store, even if the user has left the screen. */
    readRepairTask({ deviceMaintainNo }: RepairTask): Promise<RepairTask | undefined> {
      return findRepair({ deviceMaintainNo })
    },

    setDevice({ value }: Value<EquipmentDevice[]>): void {
      replaceRows(this.deviceList.data, value)
    },
    async fetchDeviceList(payload: ApiActionPayload = {}): Promise<EquipmentDevice[]> {
      const url = ApiEndpoints.PQE_QUERY_DEVICE_LIST_URL
      const { data } = await pqeRows<EquipmentDevice>(payload, { url, prefix: 'equipmentDevice:', scope: 'tenant' })
      this.setDevice({ value: data })
      return data
    },

    createRepairTask: (
      payload: ApiActionPayload<RepairRequest & { deviceMaintainNo: string; materialList: never[] }>,
    ): Promise<void> => {
      const { deviceMaintainNo, deviceSid, maintainType, maintainPart, remark } = payload.data ?? {}
      // Compare these fields too. Another user's repair may have the same number, because users choose the numbers
      // themselves.
      const sent = { deviceSid, maintainType, maintainPart, remark }
      const read = () => findRepair({ deviceMaintainNo })
      const findOutcome = findTransitionOutcome({ seen: undefined, to: 'exists', sent, read, stateOf: () => 'exists' })
      return sendRepairRequest(payload, ApiEndpoints.PQE_CREATE_MAINTAIN_URL, { findOutcome })
    },
    /** If `serviceUserId` and `auditUserId` are null, the repair has to be assigned again. */
    modifyRepairTask(
      payload: ApiActionPayload<
        RepairRequest & {
          sid: string
          maintainInfoList: never[]
          serviceUserId: string | null
          auditUserId: string | null
        }
      >,
    ): Promise<void> {
      const { deviceSid, maintainType, maintainPart, remark, serviceUserId, auditUserId } = payload.data ?? {}
      const nameOf = (people: UserRecord[], id?: string | null) => id && people.find((user) => user.id === id)?.name
      const sent = {
        deviceSid,
        maintainType,
        maintainPart,
        remark,
        serviceUserName: nameOf(this.repairmans.data, serviceUserId),
        auditUserName: nameOf(this.checkmans.data, auditUserId),
      }
      const options = { sent, tip: 'refusals' } as const
      return changeRepairState(payload, ApiEndpoints.PQE_MODIFY_MAINTAIN_URL, 'edms_waiting_maintain', options)
    },
    async deleteRepairTask(payload: ApiActionPayload<{ sid: string; maintainUserMobile?: string }>): Promise<void> {
      await changeRepairState(payload, ApiEndpoints.PQE_DELETE_MAINTAIN_URL, DELETED)
    },
    /** Starts a repair, or restarts it after the inspector has rejected it. */
    startRepair: (payload: ApiActionPayload<{ sid: string; serviceUserSid?: string | null }>): Promise<void> =>
      changeRepairState(payload, ApiEndpoints.PQE_SERVICE_USER_START_URL, 'edms_maintaining'),
    endRepair: (
      payload: ApiActionPayload<{ sid: string; serviceUserMobile?: string; serviceRemark: string }>,
    ): Promise<void> => changeRepairState(payload, ApiEndpoints.PQE_SERVICE_USER_END_URL, 'edms_maintained'),
    auditRepair: (
      payload: ApiActionPayload<{
        sid: string
        auditUserSid?: string | null
        auditRemark: string
        state: Extract<RepairState, `edms_acceptance_${string}`>
      }>,
    ): Promise<void> => changeRepairState(payload, ApiEndpoints.PQE_AUDIT_USER_URL, payload.data?.state),
    fleetAuditRepair: (payload: ApiActionPayload): Promise<void> =>
      sendRepairRequest(payload, ApiEndpoints.PQE_FLEET_AUDIT_USER_URL),

    setRepairman({ value }: Value<Page<UserRecord>>): void {
      setRows(this.repairmans, value)
    },
    fetchAllRepairman(payload: ApiActionPayload = {}): Promise<Page<UserRecord>> {
      return storeResponse(requestPeople(payload, 'repairman:'), this.setRepairman)
    },
    setCheckman({ value }: Value<Page<UserRecord>>): void {
      setRows(this.checkmans, value)
    },
    fetchAllCheckman(payload: ApiActionPayload = {}): Promise<Page<UserRecord>> {
      return storeResponse(requestPeople(payload, 'checkman:'), this.setCheckman)
    },

    setPatrolProjects({ value }: Value<Page<PatrolRecord>>): void {
      setRows(this.patrolProjects, value)
    },
    fetchPatrolProjectsForRefresh(payload: ListPayload): Promise<Page<PatrolRecord>> {
      return storeResponse(
        requestPatrols(payload, ApiEndpoints.PQE_QUERY_PATROL_PROJECT_LIST_URL),
        this.setPatrolProjects,
      )
    },
    appendPatrolProjects({ value }: Value<Page<PatrolRecord>>): void {
      this.patrolProjects.data.push(...value.data)
    },
    fetchPatrolProjectsForAppend(payload: ListPayload): Promise<Page<PatrolRecord>> {
      return storeResponse(
        requestPatrols(payload, ApiEndpoints.PQE_QUERY_PATROL_PROJECT_LIST_URL),
        this.appendPatrolProjects,
      )
    },
    setPatrolTasks({ value }: Value<Page<PatrolRecord>>): void {
      setRows(this.patrolTasks, value)
    },
    fetchPatrolTasksForRefresh(payload: ListPayload): Promise<Page<PatrolRecord>> {
      return storeResponse(requestPatrols(payload, ApiEndpoints.PQE_QUERY_PATROL_TASK_LIST_URL), this.setPatrolTasks)
    },
    appendPatrolTasks({ value }: Value<Page<PatrolRecord>>): void {
      this.patrolTasks.data.push(...value.data)
    },
    fetchPatrolTasksForAppend(payload: ListPayload): Promise<Page<PatrolRecord>> {
      return storeResponse(requestPatrols(payload, ApiEndpoints.PQE_QUERY_PATROL_TASK_LIST_URL), this.appendPatrolTasks)
    },
  },
})

function requestRepairs(
  payload: ApiActionPayload,
  options?: Pick<RequestOptions, 'slot' | 'forSession' | 'tip'>,
): Promise<Page<RepairTask>> {
  const url = ApiEndpoints.PQE_QUERY_MAINTAIN_LIST_URL
  return pqeRows<RepairTask>(payload, { url, prefix: 'equipment:', scope: 'tenant', ...options })
}

/**
 * Sends a change to a repair. `to` is the repair's state afterwards. Updates the store itself, because the response
 * doesn't contain the repair.
 */
async function changeRepairState(
  payload: ApiActionPayload<{ sid: string }>,
  url: string,
  to: RepairState | typeof DELETED | undefined,
  { sent = payload.data, tip }: Pick<RequestOptions, 'tip'> & { sent?: object } = {},
): Promise<void> {
  const equipment = useEquipmentStore()
  const sid = payload.data?.sid
  const { getRepairTaskInfo, getAllRepairTasks } = equipment
  const shownTask = [getRepairTaskInfo, ...getAllRepairTasks].find((task) => task?.sid === sid)
  async function read() {
    // Without its number, it can't be found, even if it exists.
    if (!shownTask) return undefined
    return (await findRepair({ deviceMaintainNo: shownTask.deviceMaintainNo })) ?? { state: DELETED }
  }
  function show(state: RepairState | typeof DELETED) {
    if (!sid) return
    if (state === DELETED) equipment.removeRepairTask(sid)
    else equipment.setRepairState({ sid, state })
  }
  const stateOf = ({ state }: Pick<RepairTask, 'state'> | { state: typeof DELETED }) => state
  const findOutcome = findTransitionOutcome({
    seen: shownTask?.state,
    before: shownTask,
    to,
    sent,
    read,
    stateOf,
    show: (task) => show(task.state),
  })
  await sendRepairRequest(payload, url, { findOutcome, tip })
  if (to) show(to)
}

/** Returns the repair with exactly this number. The service also returns longer numbers that contain it. */
async function findRepair(query: { deviceMaintainNo?: string }): Promise<RepairTask | undefined> {
  const { data } = await requestRepairs({ data: query }, SILENT_READ)
  return data.find(({ deviceMaintainNo }) => deviceMaintainNo === query.deviceMaintainNo)
}

async function sendRepairRequest(
  payload: ApiActionPayload,
  url: string,
  options?: Pick<RequestOptions, 'tip'> & { findOutcome?: FindOutcome<{ data: unknown }> },
): Promise<void> {
  await pqeRequest<unknown>(payload, { url, prefix: 'equipment:', scope: 'tenant', ...options })
}

/** Requests all users of the plant, because any of them can be a repairman or an inspector. */
function requestPeople(payload: ApiActionPayload, prefix: RequestOptions['prefix']): Promise<Page<UserRecord>> {
  const data = { sort: 'pinyin', filter: {} }
  return request<UserRecord[]>(payload, { url: ApiEndpoints.USERS_LIST_URL, prefix, data, expects: 'rows' })
}

function requestPatrols(payload: ApiActionPayload, url: string): Promise<Page<PatrolRecord>> {
  return request<PatrolRecord[]>(payload, { url, prefix: 'equipment:', expects: 'rows' })
}
