import { onBeforeUnmount, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import { lastOf } from '@/util/values'
import type { Chart, ChartOption } from './renderer'

/** A touch that moves further vertically is a swipe. */
const SWIPE_DISTANCE_PX = 12

/**
 * Draws a chart at the size of its area, and draws it again for each new option. A chart outside the view is drawn when
 * the user scrolls to it or prints the page.
 *
 * Returns the loading state of the chart library, which is loaded with the first chart.
 */
export function useChartRenderer(
  area: Ref<HTMLElement | undefined>,
  option: () => ChartOption | undefined,
): Ref<'loading' | 'ready' | 'failed'> {
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const renderer = shallowRef<typeof import('./renderer')>()
  const inView = ref(false)
  let chart: Chart | undefined
  let drawnOption: ChartOption | undefined
  /** Vertical position at which the finger touched the chart. */
  let touchStartY = 0

  const viewObserver = new IntersectionObserver((entries) => (inView.value = Boolean(lastOf(entries)?.isIntersecting)))
  const sizeObserver = new ResizeObserver(fitToArea)
  const showForPrinting = () => (inView.value = true)

  onMounted(() => {
    if (!area.value) return
    document.addEventListener('pointerdown', closeTipOutside)
    window.addEventListener('beforeprint', showForPrinting)
    area.value.addEventListener('touchstart', saveTouchStart, { passive: true })
    for (const end of ['touchend', 'touchcancel'] as const) area.value.addEventListener(end, closeTipAfterSwipe)
    viewObserver.observe(area.value)
    sizeObserver.observe(area.value)
    import('./renderer').then(
      (module) => {
        renderer.value = module
        state.value = 'ready'
      },
      () => (state.value = 'failed'),
    )
  })
  onBeforeUnmount(() => {
    document.removeEventListener('pointerdown', closeTipOutside)
    window.removeEventListener('beforeprint', showForPrinting)
    viewObserver.disconnect()
    sizeObserver.disconnect()
    chart?.dispose()
  })

  watch([renderer, inView, option], draw, { flush: 'post' })
  watch(inView, fitToArea, { flush: 'post' })

  /** Creates the chart again if the size of its area has changed. Resizing the chart would take as long. */
  function fitToArea(): void {
    const { clientWidth, clientHeight } = area.value ?? {}
    const fits = chart?.getWidth() === clientWidth && chart?.getHeight() === clientHeight
    if (!inView.value || !chart || fits) return
    chart.dispose()
    chart = drawnOption = undefined
    draw()
  }

  /** Closes the tooltip after a tap outside the chart. A mouse closes it by leaving the chart, but a finger can't. */
  function closeTipOutside({ target }: Event): void {
    if (!(target instanceof Node && area.value?.contains(target))) closeTip()
  }

  function saveTouchStart({ touches }: TouchEvent): void {
    touchStartY = touches[0]?.clientY ?? 0
  }

  /** Closes the tooltip after a vertical swipe, because the user was scrolling the page. */
  function closeTipAfterSwipe({ changedTouches }: TouchEvent): void {
    if (Math.abs((changedTouches[0]?.clientY ?? 0) - touchStartY) > SWIPE_DISTANCE_PX) closeTip()
  }

  function closeTip(): void {
    chart?.dispatchAction({ type: 'hideTip' })
  }

  function draw(): void {
    const newOption = option()
    if (!renderer.value || !inView.value || !area.value || !newOption || newOption === drawnOption) return
    chart ??= renderer.value.createChart(area.value)
    chart.setOption(newOption, { notMerge: true })
    drawnOption = newOption
  }
  return state
}
