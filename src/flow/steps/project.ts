import { step } from '../parts/step'

export const funcFetchProjectByOID = step({
  onFailure: 'end',
  act: (root) => root.fetchProjectByOID({ id: root.getProjectOID() }),
})

export const funcBeginGetCustomerProjects = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'carryOn',
  act: (root) => root.clearCustomerProjects(),
})

/** Loads beside the other list; the merge waits for both. */
let managed: Promise<unknown> | undefined

/** Loads the projects whose site the user manages; without an answer, the known ones stay. */
export const funcFetchCustomerManagerProject = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'carryOn',
  act(root) {
    managed = root.fetchCustomerManagerProject({ id: root.getUserId() }).catch(() => undefined)
  },
})

export const funcFetchCustomerWorkerProject = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'carryOn',
  async act(root) {
    try {
      await root.fetchCustomerWorkerProject({ id: root.getUserId() })
    } finally {
      await managed
    }
  },
})

export const funcFinishGetCustomerProjects = step({
  onFailure: 'end',
  act: (root) => root.mergeCustomerProjects(),
})
