import { ref } from 'vue'

/* Tells the tool bar whether the servers respond. The login page loads this file, so it must stay small. */

const MAX_WAIT_MS = 8_000

/**
 * True if no server has responded within `MAX_WAIT_MS` after a request, until the next response. The data on the screen
 * may then be old.
 */
export const isConnectionPoor = ref(false)

let responseCount = 0

/** Call this when a request is sent. Returns a function to call if the request is aborted. */
export function expectResponse(): () => void {
  const countBefore = responseCount
  const timer = setTimeout(() => {
    if (responseCount === countBefore) isConnectionPoor.value = true
  }, MAX_WAIT_MS)
  return () => clearTimeout(timer)
}

/** Call this after any response, even a refusal, and when an upload makes progress. */
export function confirmConnection(): void {
  responseCount += 1
  isConnectionPoor.value = false
}
