/**
 * Returns the remaining part of a wait. If its start is in the future, the clock has been corrected, and the wait is
 * over.
 */
export function remainingWait(start: number, duration: number, now: number): number {
  return start > now ? 0 : Math.max(start + duration - now, 0)
}
