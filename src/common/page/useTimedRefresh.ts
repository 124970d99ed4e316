import { onBeforeUnmount, onMounted } from 'vue'
import { DebugLog } from '@/util/debugLog'
import { remainingWait } from '@/util/remainingWait'

export const MINUTE = 60_000

/**
 * Repeats a refresh while the screen exists and is in view, one at a time, and at once when the line is back. Returns a
 * function that refreshes at once; the next one then follows a whole period later. It joins a refresh under way, unless
 * the user has just changed something (`anew`).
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
    // The failed request has told the user; the next refresh may succeed.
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

  /** What failed without a line has waited long enough when it is back. */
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
