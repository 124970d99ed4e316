/** Limits of a number field. */
export interface NumberBounds {
  min?: number
  max?: number
  /** Decimal places; as typed when absent. */
  decimals?: number
}

/** The number at the start of a text, or null if there is none. */
export function readNumber(text: string): number | null {
  const value = Number.parseFloat(text)
  return Number.isFinite(value) ? value : null
}

/** Fits a typed number into its bounds; a field for whole numbers drops the decimals. */
export function settle(value: number, { min = -Infinity, max = Infinity, decimals }: NumberBounds): number {
  const kept = decimals === 0 ? Math.trunc(value) : round(value, decimals)
  return Math.min(Math.max(kept, min), max)
}

/** One tap on − or +. It stops at the bound ahead; a number beyond the other bound comes back step by step. */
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
