/* What the user has begun and sent, until it has ended, wherever he is by then. */

const actions = new Set<Promise<unknown>>()
const requests = new Set<Promise<unknown>>()
let change = new AbortController()
/** How long it takes to read a short message, in milliseconds. */
const MESSAGE_TIME_MS = 2000
/** How many changes the service has accepted, by the prefix of their requests. */
const accepted = new Map<string, number>()

/** Keeps track of a user's action until it has ended, even if he has left the screen. */
export function trackAction(action: Promise<unknown>): void {
  const end = () => actions.delete(action)
  actions.add(action)
  action.then(end, end)
}

/** Keeps track of a request that changes something, whatever action it belongs to. */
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

/** Is aborted when the next change has ended: an answer that was asked for before may not know of it. */
export function getChangeSignal(): AbortSignal {
  return change.signal
}

/** Grows with every change that the service has accepted of requests with this prefix. */
export function countAcceptedChanges(prefix: string): number {
  return accepted.get(prefix) ?? 0
}

/**
 * For whoever is about to end the page: resolves when nothing is being sent, and the user has read how it went. The action
 * that waits for this may still be running itself.
 */
export async function waitForChanges(): Promise<void> {
  while (requests.size) {
    await Promise.allSettled(requests)
    // A report also follows its pictures in this time.
    await new Promise((go) => setTimeout(go, MESSAGE_TIME_MS))
  }
}

/** Whether an action of the user is still running. */
export function hasRunningAction(): boolean {
  return actions.size > 0
}

/** Calls `next` when running actions have ended and have changed something, for a screen that may show it. */
export function onActionsFinished(next: () => unknown): void {
  const changed = getChangeSignal()
  let isRestorePending = false
  // A button's action and the request inside it end together, and count as one change.
  function follow(): void {
    if (isRestorePending) return
    isRestorePending = true
    setTimeout(() => {
      isRestorePending = false
      if (changed.aborted) next()
    })
  }
  for (const action of actions) action.then(follow, follow)
}
