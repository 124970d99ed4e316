/** How much of a wait is left. One that begins in the future is over, because the clock has been put right since. */
export function remainingWait(begin: number, length: number, now: number): number {
  return begin > now ? 0 : Math.max(begin + length - now, 0)
}
