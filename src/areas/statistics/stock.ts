import type { InventoryRecord } from '@/store/records/statistics'
import { formatNum } from '@/util/values'
import type { ChartOption } from '@/common/charts/renderer'
import { axisTooltip } from '@/common/charts/tooltip'

const SAFE = 'rgba(60, 144, 247, 1)'
const UNSAFE = 'rgba(212, 48, 48, 1)'

/** Draws the stock of each silo as a share of its capacity. The bar is red if there is too much or too little. */
export function stockOption(records: readonly InventoryRecord[]): ChartOption {
  return {
    grid: { top: 15, left: 120, right: 25, bottom: 30 },
    tooltip: axisTooltip(([point]) => {
      const record = records[point?.index ?? -1]
      return record ? stockLines(record) : []
    }, 'shadow'),
    xAxis: {
      type: 'value',
      min: 0,
      max: 100,
      interval: 20,
      axisLabel: { formatter: '{value} %' },
    },
    yAxis: {
      type: 'category',
      data: records.map(({ name }) => name),
      // Shows the first record at the top.
      inverse: true,
      axisLabel: { width: 105, overflow: 'truncate' },
    },
    series: [
      {
        type: 'bar',
        barWidth: '60%',
        data: records.map((record) => ({
          value: shareOf(record),
          itemStyle: { color: isSafe(record) ? SAFE : UNSAFE },
        })),
      },
    ],
  }
}

export function stockLines(record: InventoryRecord): string[] {
  const { code, name, sysMaterial, presentQuantity, minQuantityWarning, maxQuantityWarning } = record
  return [
    `${code} - ${name}`,
    `类型：${sysMaterial?.materialTypeName ?? ''}`,
    `库存：${formatNum(tons(presentQuantity))}吨`,
    `安全范围：${formatNum(tons(minQuantityWarning))}~${formatNum(tons(maxQuantityWarning))}吨`,
  ]
}

/** Returns the stock in percent of the capacity, or 0 if the capacity is unknown. */
function shareOf({ presentQuantity = 0, maxQuantity = 0 }: InventoryRecord): number {
  return maxQuantity > 0 ? (100 * presentQuantity) / maxQuantity : 0
}

/** A limit that is not set is never exceeded. */
function isSafe({ presentQuantity, minQuantityWarning, maxQuantityWarning = Infinity }: InventoryRecord): boolean {
  const stock = tons(presentQuantity)
  return stock >= tons(minQuantityWarning) && stock <= tons(maxQuantityWarning)
}

/** Converts kilograms to tons, rounded to the kilogram. */
function tons(kilograms = 0): number {
  return Math.round(kilograms) / 1000
}
