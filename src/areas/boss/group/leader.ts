import type { Drawing } from '@/common/charts/drawings'

interface CompanyFigure {
  name: string
  figure?: number
  tell: (figure: number) => string
}

/** Names the company with the highest figure in the words above the chart. */
export function withLeader(drawing: Drawing, subject: string, figures: readonly CompanyFigure[]): Drawing {
  const [first] = [...figures].sort((a, b) => (b.figure ?? 0) - (a.figure ?? 0))
  if (!first?.figure) return drawing
  return { ...drawing, words: [subject, `最高:${first.name} ${first.tell(first.figure)}`] }
}
