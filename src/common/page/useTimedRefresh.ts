import { onBeforeUnmount, onMounted } from 'vue'
import { DebugLog } from '@/util/debugLog'
import { remainingWait } from '@/util/remainingWait'

export const MINUTE = 60_000

/**
 * Repeats a refresh while the screen is open and visible, and as soon as the device is back online. Only one refresh
 * runs at a time.
 *
 * Returns a function that refreshes immediately and restarts the period. If a refresh is already running, it waits for
 * that one. With `anew`, it then starts another, because the user has just changed something.
 */
export function useTimedRefresh(
  refresh: () => Promise<unknown>,
  /** Milliseconds from the end of one refresh to the next. */
  period: number,
  /** While it returns false, refreshes are skipped. */
  needed: () => boolean = () => true,
): (options?: { anew?: boolean }) => Promise<void> {
  let running: Promise<void> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastEnd = Date.now()
  let alive = true

  async function refreshNow({ anew = false } = {}): Promise<void> {
    if (anew) await running
    // The user may have left this screen meanwhile, and its records must not replace those of the next one.
    if (!alive) return
    running ??= run().finally(() => (running = undefined))
    await running
  }

  async function run(): Promise<void> {
    clearTimeout(timer)
    // The failed request has shown its own message, and the next refresh may succeed.
    await refresh().catch(DebugLog.log)
    lastEnd = Date.now()
    wait()
  }

  function wait(): void {
    clearTimeout(timer)
    if (alive && !document.hidden) timer = setTimeout(tick, remainingWait(lastEnd, period, Date.now()))
  }

  function tick(): void {
    if (needed()) return void refreshNow()
    lastEnd = Date.now()
    wait()
  }

  function look(): void {
    if (!running) wait()
  }

  /** Refreshes immediately when the device is back online, because the last refresh may have failed. */
  async function catchUp(): Promise<void> {
    await running
    lastEnd = 0
    wait()
  }

  onMounted(() => {
    document.addEventListener('visibilitychange', look)
    window.addEventListener('online', catchUp)
    wait()
  })
  onBeforeUnmount(() => {
    alive = false
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', look)
    window.removeEventListener('online', catchUp)
  })
  return refreshNow
}
