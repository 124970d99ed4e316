/** Limits of a number field. */
export interface NumberBounds {
  min?: number
  max?: number
  /** Decimal places; as typed when absent. */
  decimals?: number
}

/** How far the full-width signs stand behind the plain ones. */
const FULL_WIDTH_OFFSET = 0xfee0

/** The number that a text stands for, as phones and tables write it: "12。5", "１２" or "1,200"; null if it is none. */
export function readNumber(text: string): number | null {
  const plain = text
    .trim()
    .replace(/[！-～]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - FULL_WIDTH_OFFSET))
    .replace('。', '.')
  const isGrouped = /^[+-]?\d{1,3}([,\s]\d{3})+(\.\d*)?$/.test(plain)
  const digits = isGrouped ? plain.replace(/[,\s]/g, '') : plain
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(digits) ? Number(digits) : null
}

/** What a form starts with where only whole numbers are sent. */
export function whole(amount: number | null | undefined): number | null {
  return amount == null ? null : Math.trunc(amount)
}

/** Fits a typed number into its bounds; a field for whole numbers drops the decimals. */
export function settle(value: number, { min = -Infinity, max = Infinity, decimals }: NumberBounds): number {
  const kept = decimals === 0 ? Math.trunc(value) : round(value, decimals)
  return Math.min(Math.max(kept, min), max)
}

/** One tap on − or +. It stops at the bound ahead; a number beyond the other bound comes back step by step. */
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
