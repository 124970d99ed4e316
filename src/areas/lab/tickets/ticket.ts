import type { TicketDictionary } from '@/store/records/materialReceipt'

type WeightKind = 'net' | 'gross' | 'tare'

/** A possible weight: a whole line, or a part of several numbers without a separator. */
interface Candidate {
  text: string
  whole: boolean
}

export interface Ticket {
  /** Recognised texts by field, in the format for checking the receipt. */
  fields: Record<string, string>
  /** The kinds of weight whose labels were found. */
  kinds: readonly { name: WeightKind; index: number }[]
  candidates: readonly Candidate[]
}

/** Order in which a line is searched for the labels. */
const KINDS: readonly WeightKind[] = ['net', 'gross', 'tare']

/** Maximum number of weights on a ticket. */
const MAX_WEIGHTS = 3

/** Finds the fields of a supplier's ticket in its recognised lines. */
export function readTicket(lines: readonly string[], dictionary: TicketDictionary): Ticket {
  const { dictionary: texts } = dictionary
  const values: Record<string, string> = { ...(texts.title && { title: lines[0] ?? '' }) }
  const kinds: { name: WeightKind; index: number }[] = []
  let candidates: Candidate[] = []

  lines.forEach((line, at) => {
    for (const [field, { key }] of Object.entries(texts)) {
      if (!values[field] && line.includes(key)) values[field] = valueIn(line, key, lines[at + 1])
    }
    for (const name of KINDS) {
      const label = Object.values(dictionary[name]).find(({ key }) => line.includes(key))?.key
      if (label === undefined || kinds.some((kind) => kind.name === name)) continue
      kinds.push({ name, index: line.indexOf(label) + at })
      candidates = addWeight(candidates, lines.slice(at), line === label)
    }
  })

  const fields = Object.fromEntries(
    Object.keys(texts).flatMap((field) => (values[field] ? [[field, values[field]]] : [])),
  )
  candidates.slice(0, kinds.length).forEach((candidate, at) => {
    const [field] = Object.keys(dictionary[kinds[at]?.name ?? 'net'])
    if (field) fields[field] = candidate.whole ? inTonnes(candidate.text) : candidate.text
  })
  return { fields, kinds, candidates }
}

/** Returns the text after a label, or the next line if there is none. */
function valueIn(line: string, label: string, next = ''): string {
  const value = line.slice(line.indexOf(label) + label.length)
  return (value && !line.endsWith(':') ? value : next).replace(/^:/, '')
}

/** Finds the next weight, starting in the label's line. If the label has a line of its own, ignores units. */
function addWeight(known: Candidate[], lines: readonly string[], alone: boolean): Candidate[] {
  let candidates = known
  for (const line of lines) {
    if (candidates.length >= MAX_WEIGHTS) break
    const text = alone ? line.replace(/[\u4e00-\u9fa5]/g, '') : line
    if (!isWeight(text)) candidates = splitWeights(text, candidates)
    else if (!candidates.some((one) => one.whole && one.text === text)) return [...candidates, { text, whole: true }]
  }
  return candidates
}

/** Whether a text is a plausible weight. A unit may follow its decimals. */
function isWeight(text: string): boolean {
  if (/^\d+(\.\d+)?$/.test(text)) return Number(text) > 1 && Number(text) < 100_000
  const [whole = '', ...rest] = text.split('.')
  return rest.length === 1 && isWeight(whole)
}

/** Positions for splitting numbers without a separator, by the length of the text. */
const SPLIT_POSITIONS: Readonly<Record<number, readonly number[]>> = {
  8: [4, 8],
  9: [3, 6, 9],
  12: [4, 8, 12],
  15: [5, 10, 15],
}

function splitWeights(text: string, known: Candidate[]): Candidate[] {
  const points = [...text].flatMap((character, at) => (character === '.' ? [at] : []))
  const [, second, third] = points
  if (second === undefined) return known
  const lastOfThree = third === undefined ? [] : [second - 2, third - 2, text.length]
  const cuts = text.length === 14 ? lastOfThree : (SPLIT_POSITIONS[Math.min(text.length, 15)] ?? [])
  const parts = cuts.map((end, at) => ({ text: text.slice(cuts[at - 1] ?? 0, end), whole: false }))
  if (!parts.length || !parts.every((part) => isWeight(part.text))) return known
  return parts.length < MAX_WEIGHTS ? [...known, ...parts] : parts
}

/** Converts a weight to tonnes. Tickets state tonnes with or without the decimal point, or kilograms. */
function inTonnes(text: string): string {
  const weight = Number(text)
  if (!(weight >= 100)) return text
  const parts = weight < 1000 ? 10 : weight < 10_000 ? 100 : 1000
  return String(Number((weight / parts).toPrecision(12)))
}
