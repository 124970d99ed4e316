import type { ChartOption } from './renderer'

/** The value of a visible series at the touched position. */
interface TooltipPoint {
  series: string
  /** The position's label on the axis, and its index. */
  label: string
  index: number
  value: unknown
  color: string
}

/** A line may begin with a dot in the color of its series. */
type TooltipLine = string | { mark: string; text: string }

/** A point as the chart library passes it to a formatter. */
interface ChartPoint {
  seriesName?: string
  name: string
  dataIndex: number
  value: unknown
  color?: unknown
}

/** Creates a tooltip for a position on the axis. Its lines are plain text, so names from a server can't add HTML. */
export function axisTooltip(
  lines: (points: TooltipPoint[]) => TooltipLine[],
  pointer: 'line' | 'shadow' = 'line',
): ChartOption['tooltip'] {
  return {
    trigger: 'axis',
    position: (finger, _points, tip, _area, { contentSize, viewSize }) =>
      positionBeside(finger, contentSize, viewSize, tip instanceof HTMLElement ? tip.parentElement : null),
    axisPointer: { type: pointer },
    formatter: (params) =>
      textBox(
        lines(
          ([params].flat() as ChartPoint[]).map(({ seriesName = '', name, dataIndex, value, color }) => ({
            series: seriesName,
            label: name,
            index: dataIndex,
            value,
            color: String(color),
          })),
        ),
      ),
  }
}

/** In pixels: distance between finger and tooltip, and height of the bars at the top and the bottom of the screen. */
const [FINGER_GAP, TOP_BAR, BOTTOM_BAR] = [20, 48, 64]
type Pair = [number, number]

/**
 * Places the tooltip beside the finger, inside the chart if it fits. A longer one may extend beyond the chart. If it is
 * taller than the screen, its beginning stays visible.
 */
function positionBeside(
  [x, y]: Pair,
  [width, height]: Pair,
  [chartWidth, chartHeight]: Pair,
  chart: Element | null,
): Pair {
  const left = x + FINGER_GAP + width > chartWidth ? x - FINGER_GAP - width : x + FINGER_GAP
  const chartTop = chart?.getBoundingClientRect().top ?? 0
  const bottom = innerHeight - BOTTOM_BAR - chartTop
  const top = height < chartHeight ? Math.min(y, chartHeight - height) : 0
  return [Math.max(left, 0), Math.max(Math.min(top, bottom - height), TOP_BAR - chartTop)]
}

/** Creates a tooltip for a slice of a pie. Its `share` is in percent. */
export function sliceTooltip(
  line: (slice: { name: string; value: number; share: number }) => string,
): ChartOption['tooltip'] {
  return {
    trigger: 'item',
    confine: true,
    formatter: (params) => {
      const { name, value, percent = 0 } = [params].flat()[0] as { name: string; value: unknown; percent?: number }
      return textBox([line({ name, value: Number(value), share: percent })])
    },
  }
}

function textBox(lines: TooltipLine[]): HTMLElement {
  const box = document.createElement('div')
  box.style.whiteSpace = 'pre-line'
  box.append(...lines.flatMap((line, index) => [index ? '\n' : '', ...nodesOf(line)]))
  return box
}

function nodesOf(line: TooltipLine): (string | HTMLElement)[] {
  if (typeof line === 'string') return [line]
  const mark = document.createElement('i')
  mark.style.cssText = 'display: inline-block; width: 10px; height: 10px; margin-right: 5px; border-radius: 50%'
  mark.style.background = line.mark
  return [mark, line.text]
}
