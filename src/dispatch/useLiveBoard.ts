import { ref, watch, type Ref } from 'vue'
import { LoadState } from '@/common/list/usePagedList'
import { useKept, type Kept } from '@/common/page/keepForSession'
import { useTimedRefresh } from '@/common/page/useTimedRefresh'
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
  const shown = useKept(kept)
  const outdated = ref(true)
  const state = ref<LoadState>(LoadState.loading)

  async function update(): Promise<void> {
    if (state.value === LoadState.failed) state.value = LoadState.loading
    try {
      shown.value = await load()
      outdated.value = false
      state.value = LoadState.finished
    } catch (error) {
      state.value = LoadState.failed
      throw error
    }
  }
  const updateNow = useTimedRefresh(update, PERIOD)
  void updateNow()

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
    get state() {
      return state.value
    },
    top,
    async refresh() {
      await updateNow()
      return state.value === LoadState.finished
    },
  }
}
