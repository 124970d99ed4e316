import { seriesDrawing, type Drawing } from '@/common/charts/drawings'

/** Compares the fuel consumption with the distance and the volume. */
export function fuelDrawing(
  { unitCost, distance, quantity }: Record<'unitCost' | 'distance' | 'quantity', readonly number[]>,
  period: string,
): Drawing {
  return seriesDrawing({
    period,
    series: [
      { name: '升/百公里', data: unitCost, formatValue: String },
      { name: '运距（公里）', data: distance, type: 'bar', formatValue: String },
      { name: '方量（万方）', data: quantity, type: 'bar', formatValue: String },
    ],
  })
}
