import { computed, type ComputedRef } from 'vue'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useProjectStore } from '@/store/modules/project'
import type { Project } from '@/store/records/project'
import { LocalStore } from '@/util/localStore'

/** Returns the customer's current project; undefined until the projects have been loaded for the first time. */
export function useCurrentProject(): ComputedRef<Project | undefined> {
  const store = useProjectStore()
  if (!restoreProject()) void refreshProjects()
  return computed(() => store.getCurProjectInfo)
}

/** Selects the last selected project, also after a restart. */
export function restoreProject(): Project | undefined {
  const store = useProjectStore()
  store.setCurProjectInfo(store.getCurProjectInfo ?? LocalStore.readJson('curProjectForOrder', isProject) ?? null)
  return store.getCurProjectInfo
}

/**
 * Resolves when a list can load the current project's rows. If a project was selected before, it does not wait for the
 * projects to load, because that one is usually still valid.
 */
export async function prepareProject(): Promise<void> {
  const settled = refreshProjects()
  if (!useProjectStore().getCurProjectInfo) await settled
}

/**
 * Loads the customer's projects. Keeps the selected project if it is still among them; otherwise selects the first.
 * Resolves to false if loading fails; then nothing changes.
 */
export async function refreshProjects(): Promise<boolean> {
  const store = useProjectStore()
  const known = [store.customerManagerProjects, store.customerWorkerProjects]
  const { stoppedAt } = await runFlow(FlowTable.common.fetchCustomerProjects)
  const { getCustomerProjects: projects, customerManagerProjects: managed, customerWorkerProjects: worked } = store
  if (stoppedAt || !projects || (managed === known[0] && worked === known[1])) return false
  const chosen = restoreProject()
  const isWhole = managed && worked
  // The sites that the user manages come first, so the first project is unknown without them.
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
