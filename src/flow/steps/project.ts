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

/**
 * The request for the managed projects. It runs in parallel with the request for the other list, which waits for it.
 */
let managed: Promise<unknown> | undefined

/** Loads the projects whose site the user manages. If the request fails, the known ones stay. */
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
