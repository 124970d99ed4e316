/**
 * Returns the remaining part of a wait. If it begins in the future, the clock has been corrected, and the wait is over.
 */
export function remainingWait(begin: number, length: number, now: number): number {
  return begin > now ? 0 : Math.max(begin + length - now, 0)
}
