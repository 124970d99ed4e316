import type { Drawing } from '@/common/charts/drawings'

interface CompanyFigure {
  name: string
  figure?: number
  formatValue: (figure: number) => string
}

/** Adds the company with the highest value to the text above the chart. */
export function withLeader(drawing: Drawing, subject: string, figures: readonly CompanyFigure[]): Drawing {
  const [first] = [...figures].sort((a, b) => (b.figure ?? 0) - (a.figure ?? 0))
  if (!first?.figure) return drawing
  return { ...drawing, words: [subject, `最高:${first.name} ${first.formatValue(first.figure)}`] }
}
