import type { TicketDictionary } from '@/store/records/materialReceipt'

type WeightKind = 'net' | 'gross' | 'tare'

/** A possible weight: a whole line, or one of several numbers that the recognition has joined. */
interface Candidate {
  text: string
  isWholeLine: boolean
}

export interface Ticket {
  /** Recognized texts by field, as the service expects them for checking the ticket. */
  fields: Record<string, string>
  /**
   * The kinds of weight whose labels were found. `index` is the number of the line plus the position in it. It is only
   * used for the developers' output.
   */
  kinds: readonly { name: WeightKind; index: number }[]
  candidates: readonly Candidate[]
}

/** Order in which a line is searched for the labels of weights. */
const KINDS: readonly WeightKind[] = ['net', 'gross', 'tare']

/** Maximum number of weights on a ticket. */
const MAX_WEIGHTS = 3

/** Finds the fields of a supplier's ticket in its recognized lines. */
export function readTicket(lines: readonly string[], dictionary: TicketDictionary): Ticket {
  const { dictionary: textLabels } = dictionary
  const values: Record<string, string> = { ...(textLabels.title && { title: lines[0] ?? '' }) }
  const kinds: { name: WeightKind; index: number }[] = []
  let candidates: Candidate[] = []

  lines.forEach((line, lineIndex) => {
    for (const [field, { key }] of Object.entries(textLabels)) {
      if (!values[field] && line.includes(key)) values[field] = findValue(line, key, lines[lineIndex + 1])
    }
    for (const name of KINDS) {
      const label = Object.values(dictionary[name]).find(({ key }) => line.includes(key))?.key
      if (label === undefined || kinds.some((kind) => kind.name === name)) continue
      kinds.push({ name, index: line.indexOf(label) + lineIndex })
      candidates = addWeight(candidates, lines.slice(lineIndex), line === label)
    }
  })

  const fields = Object.fromEntries(
    Object.keys(textLabels).flatMap((field) => (values[field] ? [[field, values[field]]] : [])),
  )
  candidates.slice(0, kinds.length).forEach((candidate, index) => {
    const [field] = Object.keys(dictionary[kinds[index]?.name ?? 'net'])
    if (field) fields[field] = candidate.isWholeLine ? toTonnes(candidate.text) : candidate.text
  })
  return { fields, kinds, candidates }
}

/** Returns the text after a label, or the next line if there is none. */
function findValue(line: string, label: string, next = ''): string {
  const value = line.slice(line.indexOf(label) + label.length)
  return (value && !line.endsWith(':') ? value : next).replace(/^:/, '')
}

/**
 * Searches the lines for the next weight, and adds it to the candidates. The first line contains the label. If it
 * contains nothing else, Chinese characters such as units are removed from all lines. A weight that follows its label
 * in the same line is not found.
 */
function addWeight(previous: Candidate[], lines: readonly string[], isOnlyLabel: boolean): Candidate[] {
  let candidates = previous
  for (const line of lines) {
    if (candidates.length >= MAX_WEIGHTS) break
    const text = isOnlyLabel ? line.replace(/[\u4e00-\u9fa5]/g, '') : line
    if (!isWeight(text)) candidates = splitWeights(text, candidates)
    else if (!candidates.some((candidate) => candidate.isWholeLine && candidate.text === text))
      return [...candidates, { text, isWholeLine: true }]
  }
  return candidates
}

/** Returns true if the text is a plausible weight. A unit may follow the decimals. */
function isWeight(text: string): boolean {
  if (/^\d+(\.\d+)?$/.test(text)) return Number(text) > 1 && Number(text) < 100_000
  const [integer = '', ...decimals] = text.split('.')
  return decimals.length === 1 && isWeight(integer)
}

/** Positions where joined numbers end, by the length of the text. Characters after the 15th are ignored. */
const SPLIT_POSITIONS: Readonly<Record<number, readonly number[]>> = {
  8: [4, 8],
  9: [3, 6, 9],
  12: [4, 8, 12],
  15: [5, 10, 15],
}

/** Splits a line of joined numbers, such as "16.7586.1069.35". Three numbers replace the previous candidates. */
function splitWeights(text: string, candidates: Candidate[]): Candidate[] {
  const dotPositions = [...text].flatMap((character, index) => (character === '.' ? [index] : []))
  const [, second, third] = dotPositions
  if (second === undefined) return candidates
  // In a text of 14 characters, one of the three numbers is shorter. The second and the third number are then assumed to
  // have two digits before their decimal points.
  const endsOfThree = third === undefined ? [] : [second - 2, third - 2, text.length]
  const ends = text.length === 14 ? endsOfThree : (SPLIT_POSITIONS[Math.min(text.length, 15)] ?? [])
  const parts = ends.map((end, index) => ({ text: text.slice(ends[index - 1] ?? 0, end), isWholeLine: false }))
  if (!parts.length || !parts.every((part) => isWeight(part.text))) return candidates
  return parts.length < MAX_WEIGHTS ? [...candidates, ...parts] : parts
}

/** Converts a weight to tonnes. Tickets state tonnes with or without the decimal point, or kilograms. */
function toTonnes(text: string): string {
  const weight = Number(text)
  if (!(weight >= 100)) return text
  const unitsPerTonne = weight < 1000 ? 10 : weight < 10_000 ? 100 : 1000
  return String(Number((weight / unitsPerTonne).toPrecision(12)))
}
