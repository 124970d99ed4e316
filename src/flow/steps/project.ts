import { step } from './skeleton'

export const funcFetchProjectByOID = step({
  onFailure: 'end',
  async act(root, { loaded }) {
    await root.fetchProjectByOID({ id: root.getProjectOID() })
    loaded?.('done')
  },
})

export const funcBeginGetCustomerProjects = step({
  asks: false,
  reports: false,
  onFailure: 'carryOn',
  act: (root) => root.clearCustomerProjects(),
})

/** Loads the projects whose site the user manages; without an answer, the known ones stay. */
export const funcFetchCustomerManagerProject = step({
  asks: false,
  reports: false,
  onFailure: 'carryOn',
  act: (root) => root.fetchCustomerManagerProject({ id: root.getUserId() }),
})

export const funcFetchCustomerWorkerProject = step({
  asks: false,
  reports: false,
  onFailure: 'carryOn',
  act: (root) => root.fetchCustomerWorkerProject({ id: root.getUserId() }),
})

export const funcFinishGetCustomerProjects = step({
  onFailure: 'end',
  act(root, { loaded }) {
    root.mergeCustomerProjects()
    loaded?.('done')
  },
})
