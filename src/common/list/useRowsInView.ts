import { computed, onBeforeUnmount, onMounted, ref, toRaw, type ComputedRef, type Ref } from 'vue'
import { isWideWindow } from '@/util/browser'

/** How many rows are drawn at once; the others follow in such steps. */
const STEP = 30

/** How high each row was when its list was left. */
const heights = new WeakMap<object, number>()

interface RowsInView {
  /** The first row that is drawn, and the one after the last. */
  from: Ref<number>
  to: ComputedRef<number>
  /** Keeps room for the rows that are not drawn yet. */
  room: ComputedRef<{ paddingTop: string; paddingBottom: string } | undefined>
}

/**
 * When the user comes back to a long list, the rows around his old place are drawn first, so that they are there at
 * once. The others follow; until then their room is kept.
 */
export function useRowsInView(
  rows: () => readonly object[],
  box: Ref<HTMLElement | undefined>,
  top?: number,
): RowsInView {
  // In a wide window, several rows may share a line.
  const returns = top !== undefined && !isWideWindow() && rows().every((row) => heights.has(toRaw(row)))
  /** By place: rows that are loaded again meanwhile take as much room. */
  const known = returns ? rows().map((row) => heights.get(toRaw(row)) ?? 0) : []
  const place = returns ? rowAt(top) : 0
  const from = ref(Math.max(place - STEP / 2, 0))
  const end = ref(returns ? from.value + STEP : Infinity)
  const to = computed(() => Math.min(end.value, rows().length))

  function rowAt(offset: number): number {
    let below = 0
    return known.findIndex((height) => (below += height) > offset)
  }

  function heightOf(first: number, behind: number): number {
    return known.slice(first, behind).reduce((sum, height) => sum + height, 0)
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  function drawMore(): void {
    if (from.value === 0 && to.value === rows().length) {
      end.value = Infinity
      return
    }
    timer = setTimeout(() => {
      from.value = Math.max(from.value - STEP, 0)
      end.value += STEP
      drawMore()
    }, 50)
  }
  onMounted(drawMore)
  onBeforeUnmount(() => {
    clearTimeout(timer)
    const drawn = rows().slice(from.value, to.value)
    drawn.forEach((row, at) => {
      const element = box.value?.children[at]
      if (element instanceof HTMLElement) heights.set(toRaw(row), element.offsetHeight)
    })
  })

  const room = computed(() => {
    if (end.value === Infinity) return undefined
    return { paddingTop: `${heightOf(0, from.value)}px`, paddingBottom: `${heightOf(to.value, rows().length)}px` }
  })
  return { from, to, room }
}
