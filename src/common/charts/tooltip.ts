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

interface DrawnPoint {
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
      placeOf(finger, contentSize, viewSize, tip instanceof HTMLElement ? tip.parentElement : null),
    axisPointer: { type: pointer },
    formatter: (drawn) =>
      textBox(
        lines(
          ([drawn].flat() as DrawnPoint[]).map(({ seriesName = '', name, dataIndex, value, color }) => ({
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
const [GAP, TITLE, BARS] = [20, 48, 64]
type Pair = [number, number]

/**
 * Places the tooltip beside the finger, inside the chart if it fits. A longer one may extend beyond the chart. If it is
 * taller than the screen, its beginning stays visible.
 */
function placeOf([x, y]: Pair, [width, height]: Pair, [chartWidth, chartHeight]: Pair, chart: Element | null): Pair {
  const left = x + GAP + width > chartWidth ? x - GAP - width : x + GAP
  const chartTop = chart?.getBoundingClientRect().top ?? 0
  const below = innerHeight - BARS - chartTop
  const top = height < chartHeight ? Math.min(y, chartHeight - height) : 0
  return [Math.max(left, 0), Math.max(Math.min(top, below - height), TITLE - chartTop)]
}

/** Creates a tooltip for a slice of a pie. Its `share` is in percent. */
export function sliceTooltip(
  line: (slice: { name: string; value: number; share: number }) => string,
): ChartOption['tooltip'] {
  return {
    trigger: 'item',
    confine: true,
    formatter: (touched) => {
      const { name, value, percent = 0 } = [touched].flat()[0] as { name: string; value: unknown; percent?: number }
      return textBox([line({ name, value: Number(value), share: percent })])
    },
  }
}

function textBox(lines: TooltipLine[]): HTMLElement {
  const box = document.createElement('div')
  box.style.whiteSpace = 'pre-line'
  box.append(...lines.flatMap((line, at) => [at ? '\n' : '', ...piecesOf(line)]))
  return box
}

function piecesOf(line: TooltipLine): (string | HTMLElement)[] {
  if (typeof line === 'string') return [line]
  const mark = document.createElement('i')
  mark.style.cssText = 'display: inline-block; width: 10px; height: 10px; margin-right: 5px; border-radius: 50%'
  mark.style.background = line.mark
  return [mark, line.text]
}
