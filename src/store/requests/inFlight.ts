import { ref } from 'vue'
import { currentScreen } from './context'
import { hasNoServiceResponse } from './requestError'

/*
 * Tracks what is in progress, including what was started on screens that the user has left:
 * - An action is what a button does. It may send several requests.
 * - A change is a request that changes data on a server.
 */

const actions = new Set<Promise<unknown>>()
/** The changes in flight, with the screens whose input they send. */
const changes = new Map<Promise<unknown>, number | undefined>()
/** Aborted when the next change that affects records ends. */
let nextChange = new AbortController()
/** The number of changes that the services have accepted, by the `prefix` of their requests. */
const acceptedChanges = new Map<string, number>()
/** The number of changes without a response that affect records. The services may have applied them nevertheless. */
const unconfirmedChanges = ref(0)

/** The time that it takes to read a short message. */
const MESSAGE_TIME_MS = 2000

interface ChangeOptions {
  prefix?: string
  /** False if the change concerns no record. Responses to read requests in flight then remain valid. */
  affectsRecords?: boolean
  /** False if the change does not send the input on the screen. The user can then still lose or keep that input. */
  sendsInput?: boolean
}

/** Tracks an action until it ends, even if the user leaves the screen. */
export function trackAction(action: Promise<unknown>): void {
  const end = () => actions.delete(action)
  actions.add(action)
  action.then(end, end)
}

/** Tracks a change until it ends. It also counts as an action, because not every change is sent by a button. */
export function trackChange(
  change: Promise<unknown>,
  { prefix = '', affectsRecords = true, sendsInput = true }: ChangeOptions = {},
): void {
  const end = () => {
    changes.delete(change)
    if (!affectsRecords) return
    const endedChange = nextChange
    nextChange = new AbortController()
    // Responses are stale even if the change has failed, because the service may have applied it nevertheless.
    endedChange.abort()
  }
  changes.set(change, sendsInput ? currentScreen() : undefined)
  change.then(
    () => {
      acceptedChanges.set(prefix, countAcceptedChanges(prefix) + 1)
      end()
    },
    (error: unknown) => {
      if (affectsRecords && hasNoServiceResponse(error)) unconfirmedChanges.value += 1
      end()
    },
  )
  trackAction(change)
}

/**
 * Returns a signal that is aborted when the next change that affects records ends. Responses that were requested before
 * are then stale.
 */
export function getChangeSignal(): AbortSignal {
  return nextChange.signal
}

/** Returns the number of changes that the services have accepted from requests with this prefix. */
export function countAcceptedChanges(prefix: string): number {
  return acceptedChanges.get(prefix) ?? 0
}

/** Returns a reactive number that increases when a change gets no response. Records loaded before may be outdated. */
export function countUnconfirmedChanges(): number {
  return unconfirmedChanges.value
}

/**
 * Resolves when no change is being sent. If it had to wait for one, the user has also had time to read the result. Call
 * it before the page reloads, or before an update closes the app. It does not wait for running actions, because the
 * caller may be one of them.
 */
export async function waitForChanges(): Promise<void> {
  while (changes.size) {
    await Promise.allSettled(changes.keys())
    // An action may also send its next request in this time, such as a report after its pictures.
    await new Promise((resolve) => setTimeout(resolve, MESSAGE_TIME_MS))
  }
}

export function hasRunningAction(): boolean {
  return actions.size > 0
}

/** Whether the input on the current screen is being sent. */
export function isSendingChange(): boolean {
  return [...changes.values()].includes(currentScreen())
}

/** Resolves when the input on the current screen has been sent. Rejects if that fails. */
export async function waitUntilSent(): Promise<void> {
  const screen = currentScreen()
  await Promise.all([...changes].flatMap(([change, sender]) => (sender === screen ? [change] : [])))
}

/**
 * Calls `reload` when one of the running actions ends, if a change that affects records has ended since this function
 * was called. Screens call it when they open.
 */
export function onActionsFinished(reload: () => unknown): void {
  const changeSignal = getChangeSignal()
  let isScheduled = false
  // A button's action and its request end together. Call `reload` only once for both.
  function schedule(): void {
    if (isScheduled) return
    isScheduled = true
    setTimeout(() => {
      isScheduled = false
      if (changeSignal.aborted) reload()
    })
  }
  for (const action of actions) action.then(schedule, schedule)
}
