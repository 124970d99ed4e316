import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { LocalStore } from '@/util/localStore'
import { getCopy, encodePathSegment } from '@/util/values'
import { appendRows, emptyList, setRows } from '../actions/lists'
import type { Project } from '../records/project'
import { request } from '../requests/request'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import { useLoginStore } from './login'
import { useRightStore } from './right'

type Projects = ApiEnvelope<Project[]>

/** The projects that orders belong to, and the selected one. */
export const useProjectStore = defineStore('project', {
  state: () => ({
    projectsForSearch: emptyList<Project>(),
    salesmanProjects: emptyList<Project>(),
    /** Total number of matches on the server, for whichever of the two lists above was loaded last. */
    projectsTotalCount: 0,
    /** Projects whose site the customer manages, and projects where they are one of the contacts. */
    customerManagerProjects: null as Projects | null,
    customerWorkerProjects: null as Projects | null,
    /** Both lists merged. Null until one of them is loaded. */
    projectsForCustomer: null as Projects | null,
    /** The project that `fetchProjectByOID` has loaded last. */
    projectInfo: null as ApiEnvelope<Project> | null,
    /** Only for flows: the project of the order or waybill that one step has loaded. The next step loads the project. */
    nowProjectID: null as string | null,
    /**
     * The selected project, or that of the opened order. New orders belong to it, and customers see only its orders and
     * waybills. After a restart, only `curProjectID` is set until the project is loaded.
     */
    curProjectInfo: null as Project | null,
    curProjectID: '',
  }),

  getters: {
    getProjectsTotalCount: (state) => state.projectsTotalCount,
    getProjectForSearch: (state) => state.projectsForSearch.data,
    /** The number of loaded rows. `getProjectsTotalCount` is the total on the server. */
    getProjectForSearchTotal: (state) => state.projectsForSearch.data.length,
    getSalesmanProjects: (state) => state.salesmanProjects.data,
    getSalesmanProjectForSearchTotal: (state) => state.salesmanProjects.data.length,
    getCustomerProjects: (state) => state.projectsForCustomer?.data,
    getProjectInfo: (state) => state.projectInfo?.data,
    getProjectOID: (state) => state.nowProjectID ?? undefined,
    getCurProjectInfo: (state) => state.curProjectInfo ?? undefined,
    getCurProjectID: (state) => state.curProjectID,
  },

  actions: {
    setProjectOID({ contractID }: Pick<Project, 'contractID'>): void {
      this.nowProjectID = contractID
    },
    /** Selects a project. A customer's selection is saved for the next start. */
    setCurProjectInfo(project: Project | null): void {
      this.curProjectInfo = project
      this.curProjectID = project?.contractID ?? ''
      if (!project) return
      this.judgeOrderRight(project)
      if (isCustomer()) LocalStore.set('curProjectForOrder', JSON.stringify(project))
    },
    setProjectInfo({ value }: Value<ApiEnvelope<Project>>): void {
      this.projectInfo = value
      this.judgeOrderRight(value.data)
    },
    /** Customers may submit orders only for projects that they manage. */
    judgeOrderRight({ contractID }: Pick<Project, 'contractID'>): void {
      if (!isCustomer()) return
      const isManager = this.customerManagerProjects?.data.some((project) => project.contractID === contractID)
      if (isManager) useRightStore().clearNoOrderSubmitCustomerButtonRights()
      else useRightStore().setNoOrderSubmitCustomerButtonRights()
    },
    fetchProjectByOID(payload: ApiActionPayload): Promise<ApiEnvelope<Project>> {
      const responsePromise = request<Project>(payload, {
        url: `${ApiEndpoints.PROJECTS_URL}/${encodePathSegment(payload.id)}`,
        prefix: 'project:',
        expects: 'record',
        slot: 'projectInfo',
      })
      return storeResponse(responsePromise, this.setProjectInfo)
    },

    setProjectsForSearch({ value }: Value<Projects>): void {
      setRows(this.projectsForSearch, value)
      this.projectsTotalCount = value.total ?? 0
    },
    appendProjectsForSearch({ value }: Value<Projects>): void {
      appendRows(this.projectsForSearch, value)
      this.projectsTotalCount = value.total ?? 0
    },
    fetchProjectForSearch(payload: ListPayload): Promise<Projects> {
      return storeResponse(requestProjects(payload, ApiEndpoints.PROJECTS_URL), this.setProjectsForSearch)
    },
    /** Loads the next page. `appendProjectsForSearch` then adds its rows. */
    appendProjectForSearch(payload: ListPayload): Promise<Projects> {
      return storeResponse(requestProjects(payload, ApiEndpoints.PROJECTS_URL), this.appendProjectsForSearch)
    },

    setSalesmanProjects({ value }: Value<Projects>): void {
      setRows(this.salesmanProjects, value)
      this.projectsTotalCount = value.total ?? 0
    },
    appendSalesmanProjects({ value }: Value<Projects>): void {
      appendRows(this.salesmanProjects, value)
      this.projectsTotalCount = value.total ?? 0
    },
    fetchSalesmanProject(payload: ListPayload): Promise<Projects> {
      return storeResponse(
        requestProjects(payload, `${ApiEndpoints.SALEMAN_CONTRACT_URL}/${encodePathSegment(payload.id)}`),
        this.setSalesmanProjects,
      )
    },
    /** Loads the next page. `appendSalesmanProjects` then adds its rows. */
    appendSalesmanProject(payload: ListPayload): Promise<Projects> {
      return storeResponse(
        requestProjects(payload, `${ApiEndpoints.SALEMAN_CONTRACT_URL}/${encodePathSegment(payload.id)}`),
        this.appendSalesmanProjects,
      )
    },

    setCustomerManagerProjects({ value }: Value<Projects>): void {
      this.customerManagerProjects = value
      this.mergeCustomerProjects()
      if (this.curProjectInfo) this.judgeOrderRight(this.curProjectInfo)
    },
    setCustomerWorkerProjects({ value }: Value<Projects>): void {
      this.customerWorkerProjects = value
      this.mergeCustomerProjects()
    },
    fetchCustomerManagerProject(payload: ApiActionPayload): Promise<Projects> {
      const url = `${ApiEndpoints.PROJECTS_CUSTOMER_MANAGER_URL}/${encodePathSegment(payload.id)}`
      return storeResponse(requestProjects(payload, url), this.setCustomerManagerProjects)
    },
    fetchCustomerWorkerProject(payload: ApiActionPayload): Promise<Projects> {
      const url = `${ApiEndpoints.PROJECTS_CUSTOMER_WORKER_URL}/${encodePathSegment(payload.id)}`
      return storeResponse(requestProjects(payload, url), this.setCustomerWorkerProjects)
    },
    clearCustomerProjects(): void {
      if (this.projectsForCustomer) this.projectsForCustomer.data = []
    },
    /** Fills `projectsForCustomer` with the managed projects and then the others, without duplicates. */
    mergeCustomerProjects(): void {
      this.clearCustomerProjects()
      for (const projects of [this.customerManagerProjects, this.customerWorkerProjects]) {
        if (!projects) continue
        this.projectsForCustomer ??= { data: [] }
        const { data } = this.projectsForCustomer
        const mergedIDs = new Set(data.map(({ contractID }) => contractID))
        data.push(...getCopy(projects.data.filter(({ contractID }) => !mergedIDs.has(contractID))))
      }
    },
  },
})

function requestProjects(payload: ListPayload, url: string): Promise<Projects> {
  return request<Project[]>(payload, { url, prefix: 'project:', expects: 'rows' })
}

function isCustomer(): boolean {
  return useLoginStore().getUserRoleGroup?.name === 'customer'
}
