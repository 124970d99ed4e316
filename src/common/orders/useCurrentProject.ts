import { computed, type ComputedRef } from 'vue'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useProjectStore } from '@/store/modules/project'
import type { Project } from '@/store/records/project'
import { LocalStore } from '@/util/localStore'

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
  const {
    getCustomerProjects: projects,
    customerManagerProjects: managerProjects,
    customerWorkerProjects: workerProjects,
  } = store
  // If a request fails, the store keeps the previous list.
  if (stoppedAt || !projects || (managerProjects === previous[0] && workerProjects === previous[1])) return false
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
