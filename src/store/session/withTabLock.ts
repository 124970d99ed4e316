const LOCK_TIMEOUT_MS = 10_000

/** Runs `work` in one tab at a time. All tabs of a browser share the token, so while one renews it, the others wait. */
export async function withTabLock<T>(work: () => Promise<T>): Promise<T> {
  if (!('locks' in navigator)) return work()
  // After the timeout, continue without the lock: a tab that the phone has suspended may never release it.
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
