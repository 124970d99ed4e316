import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { LoadState } from '@/common/page/loadState'
import { useLiveData } from '@/common/page/useLiveData'
import { takeScrollPosition } from '@/util/scrollPosition'

const POLL_INTERVAL_MS = 30_000

interface LiveBoard<T> {
  /** The last loaded data. When the user comes back to the board, this is first the data of the previous visit. */
  readonly shown: T | undefined
  /** True until the first load after opening the board succeeds, and after a failure until the next success. */
  readonly outdated: boolean
  readonly state: LoadState
  /** Scroll position at which the user left the board, in pixels; 0 if they are not coming back from another screen. */
  savedScrollTop: number
  refresh: () => Promise<boolean>
}

/** A board that reloads every 30 seconds and restores its scroll position. */
export function useLiveBoard<T extends object>(
  load: () => Promise<T>,
  cached: Ref<T | undefined>,
  scroller: Readonly<Ref<{ box?: HTMLElement } | null>>,
  /** The part of the data that the screen shows until the first load is complete. */
  firstPart: Readonly<Ref<T | undefined>> = shallowRef(),
): LiveBoard<T> {
  const { shown, state, refresh } = useLiveData(load, cached, POLL_INTERVAL_MS)
  const previousData = shown.value
  const hasFailed = ref(false)
  watch(state, (newState) => {
    if (newState !== LoadState.loading) hasFailed.value = newState === LoadState.failed
  })
  const outdated = computed(() => shown.value === previousData || hasFailed.value)

  const savedScrollTop = takeScrollPosition() ?? 0
  const scrollWatcher = watch(
    [() => shown.value ?? firstPart.value, scroller],
    ([board, view]) => {
      if (!board || !view?.box) return
      if (savedScrollTop) view.box.scrollTop = savedScrollTop
      scrollWatcher.stop()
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
    /** Reloading a board that is up to date does not count as loading. */
    get state() {
      return !outdated.value && state.value === LoadState.loading ? LoadState.finished : state.value
    },
    savedScrollTop,
    refresh,
  }
}
