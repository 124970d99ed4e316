import { shallowRef, type ShallowRef } from 'vue'
import { EventNames } from '@/flow/eventNames'
import { FlowTable } from '@/flow/flowTable'
import { useFlow } from '@/flow/useFlow'
import { useProjectStore } from '@/store/modules/project'
import type { Project } from '@/store/records/project'
import { LocalStore } from '@/util/localStore'

/** The project that the customer orders under; it comes late when his projects were not fetched yet. */
export function useCurrentProject(): Readonly<ShallowRef<Project | undefined>> {
  const project = shallowRef(settleCurrentProject())
  const fetching = useFlow({
    results: { [EventNames.eFinishGetCustomerProjects]: () => void (project.value = settleCurrentProject()) },
  })
  if (!project.value && !useProjectStore().getCustomerProjects) {
    void fetching.start(FlowTable.common.fetchCustomerProjects)
  }
  return project
}

/** The one chosen last, in this run or an earlier one, else the first of the customer's projects. */
function settleCurrentProject(): Project | undefined {
  const store = useProjectStore()
  const [first] = store.getCustomerProjects ?? []
  const chosen = store.getCurProjectInfo ?? LocalStore.readJson('curProjectForOrder', isProject)
  if (!chosen && first) store.setCurProjectInfo(first)
  const project = chosen ?? first
  if (project) LocalStore.set('curProjectForOrder', JSON.stringify(project))
  return project
}

function isProject(value: unknown): value is Project {
  const { contractID, projectName } = (value ?? {}) as Partial<Project>
  return typeof contractID === 'string' && typeof projectName === 'string'
}
