/**
 * Returns how much of a wait remains, in the unit of the arguments. If its start is in the future, the device's clock
 * has been set back since then, and the wait counts as over.
 */
export function remainingWait(start: number, duration: number, now: number): number {
  return start > now ? 0 : Math.max(start + duration - now, 0)
}
