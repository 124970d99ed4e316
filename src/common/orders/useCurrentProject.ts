import { computed, type ComputedRef } from 'vue'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useLoginStore } from '@/store/modules/login'
import { useProjectStore } from '@/store/modules/project'
import type { Project } from '@/store/records/project'
import { Abandoned } from '@/store/requests/context'
import { hasNoServiceResponse } from '@/store/requests/requestError'
import { LocalStore } from '@/util/localStore'
import { MINUTE_MS, useTimedRefresh } from '../page/useTimedRefresh'

/** Returns the customer's current project; undefined while it is unknown, or if the customer has no project. */
export function useCurrentProject(): ComputedRef<Project | undefined> {
  const store = useProjectStore()
  if (!restoreProject()) void refreshProjects()
  return computed(() => store.getCurProjectInfo)
}

/** Selects and returns the last selected project, also after a restart; undefined if there is none. */
export function restoreProject(): Project | undefined {
  const store = useProjectStore()
  store.setCurProjectInfo(store.getCurProjectInfo ?? LocalStore.readJson('curProjectForOrder', isProject) ?? null)
  return store.getCurProjectInfo
}

/**
 * Resolves when a list can load the current project's rows. If a project is already selected, it does not wait for the
 * projects to load, because the selected one is usually still valid.
 */
export async function prepareProject(): Promise<void> {
  const refreshed = refreshProjects()
  if (!useProjectStore().getCurProjectInfo) await refreshed
}

/**
 * Loads the customer's projects. Keeps the selected project if it is still among them, or if it may be in a list that
 * failed to load. Otherwise selects the first. Resolves to false and selects nothing if both lists failed to load, or
 * if the first project is unknown because one of them did.
 */
export async function refreshProjects(): Promise<boolean> {
  const store = useProjectStore()
  const previous = [store.customerManagerProjects, store.customerWorkerProjects]
  const { stoppedAt } = await runFlow(FlowTable.common.fetchCustomerProjects)
  // If a request fails, the store keeps the previous list.
  const isLoaded = store.customerManagerProjects !== previous[0] || store.customerWorkerProjects !== previous[1]
  return !stoppedAt && isLoaded && selectProject()
}

/**
 * Loads the lists of projects that `refreshProjects` could not load, because customers cannot order without them. Tries
 * again every minute and when the device is back online, until the lists are complete or the service refuses.
 */
export function retryMissingProjects(): void {
  const store = useProjectStore()
  const isIncomplete = () => !store.customerManagerProjects || !store.customerWorkerProjects
  let isRefused = false

  async function load() {
    const payload = { id: useLoginStore().getUserId }
    try {
      if (!store.customerManagerProjects) await store.fetchCustomerManagerProject(payload)
      if (!store.customerWorkerProjects) await store.fetchCustomerWorkerProject(payload)
    } catch (error) {
      // The user has left the screen, and the next one may have selected another project.
      if (error instanceof Abandoned) return
      isRefused = !hasNoServiceResponse(error)
    }
    selectProject()
  }
  useTimedRefresh(load, MINUTE_MS, () => isIncomplete() && !isRefused)
}

/** Selects a project of the loaded lists, as `refreshProjects` describes. Returns false if that is impossible. */
function selectProject(): boolean {
  const store = useProjectStore()
  const {
    getCustomerProjects: projects,
    customerManagerProjects: managerProjects,
    customerWorkerProjects: workerProjects,
  } = store
  if (!projects) return false
  const selected = restoreProject()
  const isComplete = managerProjects && workerProjects
  // The sites that the user manages come first, so the first project is unknown without them.
  if (!selected && !isComplete && !managerProjects?.data.length) return false
  const project =
    projects.find(({ contractID }) => contractID === selected?.contractID) ?? (isComplete ? undefined : selected)
  store.setCurProjectInfo(project ?? projects[0] ?? null)
  if (!store.getCurProjectInfo) LocalStore.remove('curProjectForOrder')
  return true
}

function isProject(value: unknown): value is Project {
  const { contractID, projectName } = (value ?? {}) as Partial<Project>
  return typeof contractID === 'string' && typeof projectName === 'string'
}
