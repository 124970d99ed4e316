const LOCK_TIMEOUT_MS = 10_000

/** The tabs of a browser share one sign-in: while one of them gets a new token, the others wait for it. */
export async function withTabLock<T>(work: () => Promise<T>): Promise<T> {
  if (!('locks' in navigator)) return work()
  // A tab that the phone has put to sleep must not block the others for ever.
  const waiting = new AbortController()
  const timer = setTimeout(() => waiting.abort(), LOCK_TIMEOUT_MS)
  let hasLock = false
  try {
    return await navigator.locks.request('sign-in', { signal: waiting.signal }, () => {
      hasLock = true
      clearTimeout(timer)
      return work()
    })
  } catch (error) {
    if (hasLock) throw error
    return work()
  }
}
