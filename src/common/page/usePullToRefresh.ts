import { computed, onBeforeUnmount, onMounted, ref, type Ref } from 'vue'
import { SharedConstants } from '@/config/constants'
import { clearError } from '@/store/notify'
import { isWideWindow } from '@/util/browser'

const { loadedStayTime, stayDistance, triggerDistance, failText, ...others } = SharedConstants.TOP_DEFAULT_CONFIG
const texts = { ...others, failText: '加载失败' }

/** Shown if a list has no rows after a refresh, or if the refresh has failed. */
export const NO_ROWS_TEXT = failText

export type PullState = 'idle' | 'pull' | 'trigger' | 'loading' | 'done' | 'fail'
type Point = Pick<MouseEvent, 'clientX' | 'clientY'>

/** Movements of fewer pixels are taps. */
const TAP_TOLERANCE_PX = 6

/** Refreshes a scrollable element when the user pulls it down at its top, with a finger or a mouse. */
export function usePullToRefresh(box: Ref<HTMLElement | undefined>, refresh: () => Promise<boolean>) {
  const state = ref<PullState>('idle')
  const offset = ref(0)
  let startPoint: Point | undefined
  let resetTimer: ReturnType<typeof setTimeout> | undefined

  function start(point: Point): void {
    startPoint = state.value === 'idle' && box.value && isScrolledToTop(box.value) ? point : undefined
  }

  /** Returns whether the movement pulls the box. The browser's default action must then be prevented. */
  function move({ clientX, clientY }: Point): boolean {
    if (!startPoint) return false
    const [right, down] = [clientX - startPoint.clientX, clientY - startPoint.clientY]
    if (state.value === 'idle') {
      // An iPhone starts scrolling unless the default action of the first movement is prevented.
      if (Math.max(Math.abs(right), Math.abs(down)) < TAP_TOLERANCE_PX) return down > Math.abs(right)
      if (down < Math.abs(right)) startPoint = undefined
      if (!startPoint) return false
    }
    offset.value = dampPull(Math.max(down, 0))
    state.value = offset.value < triggerDistance ? 'pull' : 'trigger'
    return true
  }

  async function end(): Promise<void> {
    startPoint = undefined
    if (state.value === 'pull') reset()
    if (state.value !== 'trigger') return
    state.value = 'loading'
    offset.value = stayDistance
    clearError()
    state.value = (await refresh()) ? 'done' : 'fail'
    resetTimer = setTimeout(reset, loadedStayTime)
  }

  function reset(): void {
    state.value = 'idle'
    offset.value = 0
  }

  function onTouchStart({ touches }: TouchEvent): void {
    const [touch] = touches
    if (touch && touches.length === 1) start(touch)
  }
  function onTouchMove(event: TouchEvent): void {
    const [touch] = event.touches
    // If the event is not cancelable, the browser is already scrolling, so this can't become a pull.
    if (!event.cancelable) startPoint = undefined
    else if (touch && move(touch)) event.preventDefault()
  }

  function onMouseDown(event: MouseEvent): void {
    if (event.button !== 0 || startsTextSelection(event)) return
    start(event)
    window.addEventListener('mousemove', onMouseMove)
    window.addEventListener('mouseup', onMouseUp, { once: true })
  }
  function onMouseMove(event: MouseEvent): void {
    if (move(event)) event.preventDefault()
  }
  function onMouseUp(): void {
    window.removeEventListener('mousemove', onMouseMove)
    // The click that follows a pull must not open the row under it.
    if (state.value === 'pull' || state.value === 'trigger') {
      window.addEventListener('click', blockClick, { capture: true, once: true })
      setTimeout(() => window.removeEventListener('click', blockClick, { capture: true }))
    }
    void end()
  }

  /**
   * Whether `onTouchMove` is registered. It is registered only while the box is scrolled to its top, because listeners
   * that may call `preventDefault` slow down scrolling.
   */
  let isListening = false
  function updateMoveListener(): void {
    const atTop = box.value?.scrollTop === 0
    if (atTop === isListening) return
    isListening = atTop
    if (atTop) box.value?.addEventListener('touchmove', onTouchMove, { passive: false })
    else box.value?.removeEventListener('touchmove', onTouchMove)
  }

  onMounted(() => {
    updateMoveListener()
    box.value?.addEventListener('scroll', updateMoveListener, { passive: true })
    box.value?.addEventListener('touchstart', onTouchStart, { passive: true })
    box.value?.addEventListener('touchend', end)
    box.value?.addEventListener('touchcancel', end)
    box.value?.addEventListener('mousedown', onMouseDown)
  })
  onBeforeUnmount(() => {
    clearTimeout(resetTimer)
    window.removeEventListener('mousemove', onMouseMove)
    window.removeEventListener('mouseup', onMouseUp)
  })

  return { offset, state, text: computed(() => (state.value === 'idle' ? '' : texts[`${state.value}Text`])) }
}

/** Whether neither the element nor a container around it can scroll up. With large type, whole home pages scroll. */
function isScrolledToTop(element: Element): boolean {
  return element.scrollTop === 0 && (!element.parentElement || isScrolledToTop(element.parentElement))
}

/** Whether a mouse press begins to select text. Desktop users select text to copy it. */
function startsTextSelection({ target }: Event): boolean {
  if (!isWideWindow() || !(target instanceof Element) || target.closest('button, a, [role="button"]')) return false
  if (target.matches('input, textarea')) return true
  return [...target.childNodes].some((node) => node instanceof Text && node.data.trim())
}

/** Returns how far the content moves: as far as the finger up to the trigger distance, then only a third as fast. */
function dampPull(distance: number): number {
  return distance <= triggerDistance ? distance : triggerDistance + (distance - triggerDistance) / 3
}

function blockClick(event: Event): void {
  event.stopPropagation()
  event.preventDefault()
}
