import { ref, shallowRef, type Ref, type ShallowRef } from 'vue'
import { useTimedRefresh } from '../page/useTimedRefresh'
import { useCarStore } from '@/store/modules/car'
import type { GnssPosition } from '@/store/records/car'
import { DateUtil } from '@/util/dateUtil'

const POLL_INTERVAL_MS = 10_000
const STALE_AFTER_SECONDS = 60
const HALF_DAY_SECONDS = 12 * 60 * 60

interface TrackedCar {
  position: Readonly<ShallowRef<GnssPosition | undefined>>
  /** Time of the last position if it is old; empty otherwise. */
  seenAt: Readonly<Ref<string>>
}

/**
 * Polls a truck's position while the screen is visible. If a request fails, the last position stays, and `seenAt` is
 * its time as soon as it is old.
 */
export function useCarPosition(
  carID: string | undefined,
  /** Called with each new position, for example to load related data. */
  onMove?: (position: GnssPosition) => unknown,
): TrackedCar {
  const cars = useCarStore()
  const position = shallowRef<GnssPosition>()
  const seenAt = ref('')
  let time = 0

  async function poll() {
    try {
      const { data } = await cars.fetchCarLocation({ id: carID, data: { coordsys: 'GCJ02' } })
      position.value = data
      time = data.dateTime || DateUtil.getLocalTimestamp()
      await onMove?.(data)
    } finally {
      seenAt.value = time ? formatStaleTime(time) : ''
    }
  }

  if (carID) void useTimedRefresh(poll, POLL_INTERVAL_MS)()
  return { position, seenAt }
}

function formatStaleTime(time: number): string {
  const age = DateUtil.getLocalTimestamp() - time
  if (age < STALE_AFTER_SECONDS) return ''
  return String(age < HALF_DAY_SECONDS ? DateUtil.timestamp2LocalHourMinute(time) : DateUtil.timestamp2LocalTime(time))
}
