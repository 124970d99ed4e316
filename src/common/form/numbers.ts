/** What a number field may hold. */
export interface NumberBounds {
  min?: number
  max?: number
  /** Places after the point; as typed when absent. */
  decimals?: number
}

/** The number at the start of a text, or null when it is none. */
export function readNumber(text: string): number | null {
  const value = Number.parseFloat(text)
  return Number.isFinite(value) ? value : null
}

/** A typed number inside its bounds; a field for whole numbers drops what follows the point. */
export function settle(value: number, { min = -Infinity, max = Infinity, decimals }: NumberBounds): number {
  const kept = decimals === 0 ? Math.trunc(value) : round(value, decimals)
  return Math.min(Math.max(kept, min), max)
}

/** One tap on − or +. It never passes the bound ahead, and a value beyond the other bound comes back step by step. */
export function stepped(
  value: number,
  by: number,
  { min = -Infinity, max = Infinity, decimals }: NumberBounds,
): number {
  if (by > 0) return value < max ? Math.min(round(value + by, decimals), max) : value
  return value > min ? Math.max(round(value + by, decimals), min) : value
}

function round(value: number, decimals = 6): number {
  const factor = 10 ** decimals
  return Math.round(value * factor) / factor
}
