import { AWAY_CAR_STATES } from '@/config/vocabulary/cars'
import type { CarState, GnssPosition, PauseWindow } from '@/store/records/car'
import { DateUtil } from '@/util/dateUtil'

const SURPLUS = '#ff3300'
const WARNING = '#ff9300'
const OTHER_STATE = '#8c8c8c'

/** Colors of a truck's tag. The labels of these states use `CAR_STATE_COLORS` instead. */
const colors: Partial<Record<CarState, string>> = {
  scst_queuing: '#1890ff',
  scst_loading: '#40d976',
  scst_delivering: '#595959',
  scst_waiting: '#595959',
  scst_unloading: '#595959',
}

/**
 * Returns a truck's color. Surplus concrete comes first, then overdue pauses and positions, then the truck's state.
 */
export function funcCarColor(
  surplusAmount: number | undefined,
  state: CarState,
  pause: PauseWindow | undefined,
  position: Pick<GnssPosition, 'dateTime'> | undefined,
): string {
  if ((surplusAmount ?? 0) > 0) return SURPLUS
  const now = DateUtil.getLocalTimestamp()
  if (state === 'scst_suspended' && (pause?.[1] ?? 0) < now) return WARNING
  // A truck away from the plant should report its position at least every ten minutes.
  if (AWAY_CAR_STATES.includes(state) && now - (position?.dateTime ?? 0) > 600) return WARNING
  return colors[state] ?? OTHER_STATE
}
