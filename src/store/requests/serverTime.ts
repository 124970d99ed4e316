/* Estimates the server's time, to tell new records from older ones. */

/** The clocks of the services may differ by this much. */
const TOLERANCE_MS = 60_000

/** The latest `createTime` in a response so far. */
let latestCreateTime = 0
/** How far the server's clock is ahead of the phone's, at least. Records arrive some time after they were created. */
let clockDifference = -Infinity

/** Call this with each response. Its `data` may contain records. */
export function trackServerTime(response: unknown): void {
  const { data } = (response ?? {}) as { data?: unknown }
  for (const record of [data].flat()) {
    const createTime = Date.parse((record as { createTime?: string } | null | undefined)?.createTime ?? '')
    if (Number.isNaN(createTime)) continue
    latestCreateTime = Math.max(latestCreateTime, createTime)
    clockDifference = Math.max(clockDifference, createTime - Date.now())
  }
}

/**
 * Returns three estimates of the server's time. A record that is created from now on has a later `createTime` than all of
 * them. One that is later than only some of them may be older, because each estimate has its weakness:
 * - The latest `createTime` is too early if the server has sent no new records for a while.
 * - The time that has passed since then is wrong if the phone's clock has been set meanwhile.
 * - The phone's clock itself may be wrong.
 */
export function getServerTimes(): number[] {
  const now = Date.now() - TOLERANCE_MS
  return latestCreateTime ? [latestCreateTime, now + clockDifference, now] : []
}
