/* Tracks running actions and requests, including those started on screens that the user has left. */

const actions = new Set<Promise<unknown>>()
const requests = new Set<Promise<unknown>>()
let change = new AbortController()
/** The time that it takes to read a short message. */
const MESSAGE_TIME_MS = 2000
/** The number of changes that the services have accepted, by the `prefix` of their requests. */
const accepted = new Map<string, number>()

/** Tracks an action until it ends, even if the user leaves the screen. */
export function trackAction(action: Promise<unknown>): void {
  const end = () => actions.delete(action)
  actions.add(action)
  action.then(end, end)
}

/** Tracks a request that changes data, whichever action has sent it. */
export function trackRequest(request: Promise<unknown>, prefix = ''): void {
  const end = () => {
    requests.delete(request)
    change.abort()
    change = new AbortController()
  }
  requests.add(request)
  request.then(() => {
    accepted.set(prefix, countAcceptedChanges(prefix) + 1)
    end()
  }, end)
  trackAction(request)
}

/** Returns a signal that is aborted when the next change ends. A response that was requested before is then stale. */
export function getChangeSignal(): AbortSignal {
  return change.signal
}

/** Returns the number of changes that the services have accepted from requests with this prefix. */
export function countAcceptedChanges(prefix: string): number {
  return accepted.get(prefix) ?? 0
}

/**
 * Resolves when no change is being sent and the user has had time to read the result. Call it before a page reload. It
 * does not wait for running actions, because the caller may be one of them.
 */
export async function waitForChanges(): Promise<void> {
  while (requests.size) {
    await Promise.allSettled(requests)
    // An action may also send its next request in this time, such as a report after its pictures.
    await new Promise((go) => setTimeout(go, MESSAGE_TIME_MS))
  }
}

export function hasRunningAction(): boolean {
  return actions.size > 0
}

/** Calls `next` when a running action ends, if data has changed since. A new screen then reloads its records. */
export function onActionsFinished(next: () => unknown): void {
  const changed = getChangeSignal()
  let isScheduled = false
  // A button's action and its request end together. Call `next` only once for both.
  function follow(): void {
    if (isScheduled) return
    isScheduled = true
    setTimeout(() => {
      isScheduled = false
      if (changed.aborted) next()
    })
  }
  for (const action of actions) action.then(follow, follow)
}
