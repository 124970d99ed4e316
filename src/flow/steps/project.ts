import { step } from '../parts/step'

export const funcFetchProjectByOID = step({
  onFailure: 'end',
  isDisplayStep: true,
  run: (root) => root.fetchProjectByOID({ id: root.getProjectOID() }),
})

/** Does nothing. The previous projects stay in the store until the new ones have loaded. */
export const funcBeginGetCustomerProjects = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'continue',
  isDisplayStep: true,
  run: () => undefined,
})

/**
 * The request for the projects whose site the user manages. The next step sends its own request at the same time, and
 * then waits for this one.
 */
let managedProjectsRequest: Promise<unknown> | undefined

/** Loads the projects whose site the user manages. If the request fails, the store keeps the previous ones. */
export const funcFetchCustomerManagerProject = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'continue',
  isDisplayStep: true,
  run(root) {
    managedProjectsRequest = root.fetchCustomerManagerProject({ id: root.getUserId() }).catch(() => undefined)
  },
})

/** Loads the projects on whose site the user works. */
export const funcFetchCustomerWorkerProject = step({
  needsInput: false,
  returnsResult: false,
  onFailure: 'continue',
  isDisplayStep: true,
  async run(root) {
    try {
      await root.fetchCustomerWorkerProject({ id: root.getUserId() })
    } finally {
      await managedProjectsRequest
    }
  },
})

/** Only tells the screen that the requests have ended. The store has already merged the projects. */
export const funcFinishGetCustomerProjects = step({
  onFailure: 'end',
  isDisplayStep: true,
  run: () => undefined,
})
