import { onBeforeUnmount, onMounted } from 'vue'
import { asUnasked } from '@/store/requests/unasked'
import { DebugLog } from '@/util/debugLog'

/**
 * Repeats a refresh while the screen lives and can be seen, one at a time. Gives the refresh itself, for a user who
 * does not want to wait: the next one is then due a whole period later. One that is under way will do for him, unless
 * he has just changed something (`anew`).
 */
export function useTimedRefresh(
  refresh: () => Promise<unknown>,
  /** Milliseconds from the end of one refresh to the next. */
  period: number,
  /** While it says no, the time passes without a refresh. */
  needed: () => boolean = () => true,
): (options?: { anew?: boolean }) => Promise<void> {
  let running: Promise<void> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastEnd = Date.now()
  let alive = true

  async function refreshNow({ anew = false } = {}): Promise<void> {
    if (anew) await running
    // What the user did may end when he looks at something else, in whose place this must not come.
    if (!alive) return
    running ??= run().finally(() => (running = undefined))
    await running
  }

  async function run(): Promise<void> {
    clearTimeout(timer)
    // A refresh that fails has told the user; the next one may do better.
    await refresh().catch(DebugLog.log)
    lastEnd = Date.now()
    wait()
  }

  function wait(): void {
    clearTimeout(timer)
    if (alive && !document.hidden) timer = setTimeout(tick, Math.max(lastEnd + period - Date.now(), 0))
  }

  function tick(): void {
    if (needed()) return void asUnasked(refreshNow)
    lastEnd = Date.now()
    wait()
  }

  function look(): void {
    if (!running) wait()
  }

  onMounted(() => {
    document.addEventListener('visibilitychange', look)
    wait()
  })
  onBeforeUnmount(() => {
    alive = false
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', look)
  })
  return refreshNow
}
