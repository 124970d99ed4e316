import { computed, type ComputedRef } from 'vue'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useProjectStore } from '@/store/modules/project'
import type { Project } from '@/store/records/project'
import { LocalStore } from '@/util/localStore'

/** The project that the customer orders under; undefined until his projects have been loaded once. */
export function useCurrentProject(): ComputedRef<Project | undefined> {
  const store = useProjectStore()
  if (!restoreProject()) void refreshProjects()
  return computed(() => store.getCurProjectInfo)
}

/** Selects the project that was chosen last, before or after the last restart. */
export function restoreProject(): Project | undefined {
  const store = useProjectStore()
  store.setCurProjectInfo(store.getCurProjectInfo ?? LocalStore.readJson('curProjectForOrder', isProject) ?? null)
  return store.getCurProjectInfo
}

/**
 * What the first rows of a list wait for that shows one project. The one chosen last is usually still the customer's, so its
 * rows need not wait for the answer.
 */
export async function prepareProject(): Promise<void> {
  const settled = refreshProjects()
  if (!useProjectStore().getCurProjectInfo) await settled
}

/**
 * Loads the customer's present projects. The chosen one stays if it is still his; otherwise the first one is chosen.
 * Returns whether there was an answer; without one, nothing changes.
 */
export async function refreshProjects(): Promise<boolean> {
  const store = useProjectStore()
  const known = [store.customerManagerProjects, store.customerWorkerProjects]
  const { stoppedAt } = await runFlow(FlowTable.common.fetchCustomerProjects)
  const { getCustomerProjects: projects, customerManagerProjects: managed, customerWorkerProjects: worked } = store
  if (stoppedAt || !projects || (managed === known[0] && worked === known[1])) return false
  const chosen = restoreProject()
  const isWhole = managed && worked
  // The sites that he manages come first, so nobody knows the first one without them.
  if (!chosen && !isWhole && !managed?.data.length) return false
  const project = projects.find(({ contractID }) => contractID === chosen?.contractID) ?? (isWhole ? undefined : chosen)
  store.setCurProjectInfo(project ?? projects[0] ?? null)
  if (!store.getCurProjectInfo) LocalStore.remove('curProjectForOrder')
  return true
}

function isProject(value: unknown): value is Project {
  const { contractID, projectName } = (value ?? {}) as Partial<Project>
  return typeof contractID === 'string' && typeof projectName === 'string'
}
