import { ref, shallowRef, type Ref, type ShallowRef } from 'vue'
import { useTimedRefresh } from '../page/useTimedRefresh'
import { useCarStore } from '@/store/modules/car'
import type { GnssPosition } from '@/store/records/car'
import { DateUtil } from '@/util/dateUtil'

const PERIOD = 10_000
/** Seconds after which a position counts as old. */
const OLD = 60
const HALF_A_DAY = 12 * 60 * 60

interface CarFollowed {
  position: Readonly<ShallowRef<GnssPosition | undefined>>
  /** Time of the last position if it is old; empty otherwise. */
  seenAt: Readonly<Ref<string>>
}

/**
 * Follows a truck while the screen is in view. If its position cannot be loaded, the last one stays, and the user is
 * told once.
 */
export function useCarPosition(
  carID: string | undefined,
  /** Loads whatever belongs to each new position. */
  moved?: (position: GnssPosition) => unknown,
): CarFollowed {
  const cars = useCarStore()
  const position = shallowRef<GnssPosition>()
  const seenAt = ref('')
  let time = 0

  async function look() {
    try {
      const { data } = await cars.fetchCarLocation({ id: carID, data: { coordsys: 'GCJ02' } })
      position.value = data
      time = data.dateTime || DateUtil.getLocalTimestamp()
      await moved?.(data)
    } finally {
      seenAt.value = time ? ageOf(time) : ''
    }
  }

  if (carID) void useTimedRefresh(look, PERIOD)()
  return { position, seenAt }
}

function ageOf(time: number): string {
  const age = DateUtil.getLocalTimestamp() - time
  if (age < OLD) return ''
  return String(age < HALF_A_DAY ? DateUtil.timestamp2LocalHourMinute(time) : DateUtil.timestamp2LocalTime(time))
}
