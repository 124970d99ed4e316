import { onBeforeUnmount, onMounted } from 'vue'
import { DebugLog } from '@/util/debugLog'
import { remainingWait } from '@/util/remainingWait'

export const MINUTE_MS = 60_000

/**
 * Repeats a refresh while the screen is open and visible, and as soon as the device is back online. The first refresh
 * starts after one period. Only one runs at a time. If the page was hidden meanwhile, another one follows at once.
 *
 * Returns a function that refreshes immediately and restarts the period. If a refresh is already running, it waits for
 * that one. With `force`, it then starts another, because the running one may have missed the user's latest change.
 */
export function useTimedRefresh(
  refresh: () => Promise<unknown>,
  /** Milliseconds from the end of one refresh to the next. */
  period: number,
  /** While this returns false, the repeated refreshes are skipped. */
  isNeeded: () => boolean = () => true,
): (options?: { force?: boolean }) => Promise<void> {
  let running: Promise<void> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastEnd = Date.now()
  let isOpen = true

  async function refreshNow({ force = false } = {}): Promise<void> {
    if (force) await running
    // The user may have left this screen meanwhile, and its records must not replace those of the next one.
    if (!isOpen) return
    running ??= run().finally(() => (running = undefined))
    await running
  }

  async function run(): Promise<void> {
    clearTimeout(timer)
    // The failed request has shown its own message, and the next refresh may succeed.
    await refresh().catch(DebugLog.log)
    lastEnd = Date.now()
    scheduleNext()
  }

  function scheduleNext(): void {
    clearTimeout(timer)
    if (isOpen && !document.hidden) timer = setTimeout(refreshIfNeeded, remainingWait(lastEnd, period, Date.now()))
  }

  function refreshIfNeeded(): void {
    if (isNeeded()) return void refreshNow()
    lastEnd = Date.now()
    scheduleNext()
  }

  /** Refreshes as soon as possible, because a break may have made the last refresh fail, or its data old. */
  async function refreshAfterBreak(): Promise<void> {
    await running
    lastEnd = 0
    scheduleNext()
  }

  function onVisibilityChange(): void {
    if (running) void refreshAfterBreak()
    else scheduleNext()
  }

  onMounted(() => {
    document.addEventListener('visibilitychange', onVisibilityChange)
    window.addEventListener('online', refreshAfterBreak)
    scheduleNext()
  })
  onBeforeUnmount(() => {
    isOpen = false
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', onVisibilityChange)
    window.removeEventListener('online', refreshAfterBreak)
  })
  return refreshNow
}
