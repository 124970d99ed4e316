import { computed, watch, type Ref } from 'vue'
import { LoadState } from '@/common/list/usePagedList'
import type { Kept } from '@/common/page/keepForSession'
import { useLiveWork } from '@/common/page/useLiveWork'
import { takePlace } from '@/util/listPlace'

const PERIOD = 30_000

interface LiveBoard<T> {
  /** What was loaded last; on the way back to the board at first what it showed when it was left. */
  readonly shown: T | undefined
  /** Nothing has been loaded since the board was opened. */
  readonly outdated: boolean
  readonly state: LoadState
  /** Offset in pixels at which the board was left. */
  top: number
  refresh: () => Promise<boolean>
}

/** A board that is loaded anew every half minute and found again at the place where it was left. */
export function useLiveBoard<T extends object>(
  load: () => Promise<T>,
  kept: Kept<T>,
  scroller: Readonly<Ref<{ box?: HTMLElement } | null>>,
): LiveBoard<T> {
  const { shown, state, refresh } = useLiveWork(load, kept, PERIOD)
  const left = shown.value
  const outdated = computed(() => shown.value === left)

  const { top } = takePlace()
  const returned = watch(
    [shown, scroller],
    ([board, view]) => {
      if (!board || !view?.box) return
      view.box.scrollTop = top
      returned.stop()
    },
    { flush: 'post' },
  )

  return {
    get shown() {
      return shown.value
    },
    get outdated() {
      return outdated.value
    },
    /** A board that is up to date is not seen loading. */
    get state() {
      return !outdated.value && state.value === LoadState.loading ? LoadState.finished : state.value
    },
    top,
    refresh,
  }
}
