import type { ChartOption } from './renderer'

/** A series at the touched place; those that the user has hidden are left out. */
export interface TooltipPoint {
  series: string
  /** The place's label on the axis, and its number from 0. */
  label: string
  index: number
  value: unknown
}

interface DrawnPoint {
  seriesName?: string
  name: string
  dataIndex: number
  value: unknown
}

/** Tells about a place on the axis in lines of text; no name that a server sends becomes markup. */
export function axisTooltip(
  lines: (points: TooltipPoint[]) => string[],
  pointer: 'line' | 'shadow' = 'line',
): ChartOption['tooltip'] {
  return {
    trigger: 'axis',
    confine: true,
    axisPointer: { type: pointer },
    formatter: (drawn) =>
      textBox(
        lines(
          ([drawn].flat() as DrawnPoint[]).map(({ seriesName = '', name, dataIndex, value }) => ({
            series: seriesName,
            label: name,
            index: dataIndex,
            value,
          })),
        ),
      ),
  }
}

function textBox(lines: string[]): HTMLElement {
  const box = document.createElement('div')
  box.style.whiteSpace = 'pre-line'
  box.textContent = lines.join('\n')
  return box
}
