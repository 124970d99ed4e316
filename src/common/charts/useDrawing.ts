import { onBeforeUnmount, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import type { Chart, ChartOption } from './renderer'

/**
 * Keeps a chart drawn in its area: anew with each option, in the area's size, and only while it can be seen.
 * Tells whether the renderer, which comes with the first chart, could not be loaded.
 */
export function useDrawing(area: Ref<HTMLElement | undefined>, option: () => ChartOption | undefined): Ref<boolean> {
  const renderer = shallowRef<typeof import('./renderer')>()
  const lost = ref(false)
  const inView = ref(false)
  let chart: Chart | undefined
  let drawn: ChartOption | undefined

  const sight = new IntersectionObserver((entries) => (inView.value = Boolean(entries.at(-1)?.isIntersecting)))
  const size = new ResizeObserver(() => inView.value && chart?.resize())

  onMounted(() => {
    import('./renderer').then(
      (module) => (renderer.value = module),
      () => (lost.value = true),
    )
    if (area.value) [sight, size].forEach((observer) => area.value && observer.observe(area.value))
  })
  onBeforeUnmount(() => {
    sight.disconnect()
    size.disconnect()
    chart?.dispose()
  })

  watch([renderer, inView, option], draw, { flush: 'post' })

  function draw(): void {
    const wanted = option()
    if (!renderer.value || !inView.value || !area.value || !wanted || wanted === drawn) return
    chart ??= renderer.value.createChart(area.value)
    chart.setOption(wanted, { notMerge: true })
    drawn = wanted
  }
  return lost
}
