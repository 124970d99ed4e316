import type { Drawing } from '@/common/charts/drawings'

interface CompanyValue {
  name: string
  value?: number
  formatValue: (value: number) => string
}

/** Shows the company with the highest value above the chart, after the subject, such as the latest month. */
export function withLeader(drawing: Drawing, subject: string, values: readonly CompanyValue[]): Drawing {
  const [first] = [...values].sort((a, b) => (b.value ?? 0) - (a.value ?? 0))
  if (!first?.value) return drawing
  return { ...drawing, summary: [subject, `${first.name}最高:${first.formatValue(first.value)}`] }
}
