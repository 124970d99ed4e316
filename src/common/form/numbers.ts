/** Limits of a number field. */
export interface NumberBounds {
  min?: number
  max?: number
  /** Number of decimal places. If absent, the number is rounded to six. */
  decimals?: number
}

/** Difference between the character codes of full-width characters, such as １, and their ASCII forms. */
const FULL_WIDTH_OFFSET = 0xfee0

/** Parses a number, also if it is written "12。5", "１２" or "1,200". Returns null if the text is not a number. */
export function parseNumber(text: string): number | null {
  const plain = text
    .trim()
    .replace(/[！-～]/g, (character) => String.fromCharCode(character.charCodeAt(0) - FULL_WIDTH_OFFSET))
    .replace('。', '.')
  const isGrouped = /^[+-]?\d{1,3}([,\s]\d{3})+(\.\d*)?$/.test(plain)
  const digits = isGrouped ? plain.replace(/[,\s]/g, '') : plain
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(digits) ? Number(digits) : null
}

/** Cuts off the decimals, for forms that can only send whole numbers. */
export function toInteger(amount: number | null | undefined): number | null {
  return amount == null ? null : Math.trunc(amount)
}

/** Rounds a typed number and limits it to the bounds. If `decimals` is 0, the decimals are cut off instead. */
export function applyBounds(value: number, { min = -Infinity, max = Infinity, decimals }: NumberBounds): number {
  const rounded = decimals === 0 ? Math.trunc(value) : round(value, decimals)
  return Math.min(Math.max(rounded, min), max)
}

/**
 * Returns the number after a tap on − or +. An increased number stops at the maximum. If it was below the minimum, it
 * still increases by only one step, and does not jump to the minimum. The same applies to a decreased number.
 */
export function stepNumber(
  value: number,
  change: number,
  { min = -Infinity, max = Infinity, decimals }: NumberBounds,
): number {
  if (change > 0) return value < max ? Math.min(round(value + change, decimals), max) : value
  return value > min ? Math.max(round(value + change, decimals), min) : value
}

function round(value: number, decimals = 6): number {
  const factor = 10 ** decimals
  return Math.round(value * factor) / factor
}
