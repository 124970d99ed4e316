import { onBeforeUnmount, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import { lastOf } from '@/util/values'
import type { Chart, ChartOption } from './renderer'

/** A longer vertical movement is a swipe. */
const SWIPE_DISTANCE_PX = 12

/**
 * Draws a chart at the size of its area, and again for each new option, but only while it is in view or being printed.
 * Returns the state of the renderer, which is loaded with the first chart.
 */
export function useChartRenderer(
  area: Ref<HTMLElement | undefined>,
  option: () => ChartOption | undefined,
): Ref<'coming' | 'ready' | 'lost'> {
  const state = ref<'coming' | 'ready' | 'lost'>('coming')
  const renderer = shallowRef<typeof import('./renderer')>()
  const inView = ref(false)
  let chart: Chart | undefined
  let drawn: ChartOption | undefined
  /** Vertical position at which the finger touched the chart. */
  let touchedAt = 0

  const sight = new IntersectionObserver((entries) => (inView.value = Boolean(lastOf(entries)?.isIntersecting)))
  const size = new ResizeObserver(fit)
  const print = () => (inView.value = true)

  onMounted(() => {
    if (!area.value) return
    document.addEventListener('pointerdown', leave)
    window.addEventListener('beforeprint', print)
    area.value.addEventListener('touchstart', touch, { passive: true })
    for (const end of ['touchend', 'touchcancel'] as const) area.value.addEventListener(end, release)
    sight.observe(area.value)
    size.observe(area.value)
    import('./renderer').then(
      (module) => {
        renderer.value = module
        state.value = 'ready'
      },
      () => (state.value = 'lost'),
    )
  })
  onBeforeUnmount(() => {
    document.removeEventListener('pointerdown', leave)
    window.removeEventListener('beforeprint', print)
    sight.disconnect()
    size.disconnect()
    chart?.dispose()
  })

  watch([renderer, inView, option], draw, { flush: 'post' })
  watch(inView, fit, { flush: 'post' })

  /** Creates the chart again if the size of its area has changed. Resizing the chart would take as long. */
  function fit(): void {
    const { clientWidth, clientHeight } = area.value ?? {}
    const fits = chart?.getWidth() === clientWidth && chart?.getHeight() === clientHeight
    if (!inView.value || !chart || fits) return
    chart.dispose()
    chart = drawn = undefined
    draw()
  }

  /** Closes the tooltip after a tap outside the chart. A mouse closes it by leaving the chart, but a finger can't. */
  function leave({ target }: Event): void {
    if (!(target instanceof Node && area.value?.contains(target))) closeTip()
  }

  function touch({ touches }: TouchEvent): void {
    touchedAt = touches[0]?.clientY ?? 0
  }

  /** Closes the tooltip after a vertical swipe, because the user was scrolling the page. */
  function release({ changedTouches }: TouchEvent): void {
    if (Math.abs((changedTouches[0]?.clientY ?? 0) - touchedAt) > SWIPE_DISTANCE_PX) closeTip()
  }

  function closeTip(): void {
    chart?.dispatchAction({ type: 'hideTip' })
  }

  function draw(): void {
    const wanted = option()
    if (!renderer.value || !inView.value || !area.value || !wanted || wanted === drawn) return
    chart ??= renderer.value.createChart(area.value)
    chart.setOption(wanted, { notMerge: true })
    drawn = wanted
  }
  return state
}
