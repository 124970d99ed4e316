/** Limits of a number field. */
export interface NumberBounds {
  min?: number
  max?: number
  /** Decimal places; as typed when absent. */
  decimals?: number
}

/** Difference between the character codes of full-width characters and their ASCII forms. */
const FULL_WIDTH_OFFSET = 0xfee0

/** Parses a number, also if it is written "12。5", "１２" or "1,200". Returns null if the text is not a number. */
export function readNumber(text: string): number | null {
  const plain = text
    .trim()
    .replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - FULL_WIDTH_OFFSET))
    .replace('。', '.')
  const isGrouped = /^[+-]?\d{1,3}([,\s]\d{3})+(\.\d*)?$/.test(plain)
  const digits = isGrouped ? plain.replace(/[,\s]/g, '') : plain
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(digits) ? Number(digits) : null
}

/** Removes the decimals, for forms that can only send whole numbers. */
export function whole(amount: number | null | undefined): number | null {
  return amount == null ? null : Math.trunc(amount)
}

/** Rounds a typed number and limits it to the bounds. Fields for whole numbers remove the decimals without rounding. */
export function settle(value: number, { min = -Infinity, max = Infinity, decimals }: NumberBounds): number {
  const kept = decimals === 0 ? Math.trunc(value) : round(value, decimals)
  return Math.min(Math.max(kept, min), max)
}

/**
 * Returns the number after a tap on − or +. It stops at the bound in that direction. A number beyond the other bound
 * returns step by step.
 */
export function stepNumber(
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
