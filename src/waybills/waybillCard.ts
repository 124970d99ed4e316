import { WAYBILL_STATE_COLORS, WAYBILL_TIME_TITLES } from '@/config/vocabulary/waybills'
import { checkOf, SHORT } from '@/common/waybills/waybillChecks'
import { currentTime, getWaybillStateDispName, isDelivered, isShort } from '@/common/waybills/waybillState'
import type { Waybill } from '@/store/records/waybill'
import type { WaybillListRole } from './waybillList'

/** What a card tells besides the waybill's own fields. */
export function waybillCard(waybill: Waybill, role: WaybillListRole) {
  const { state, totalVolume, signVolume } = waybill
  const time = currentTime(waybill)
  const isReturning = state === 'ptds_returning'
  return {
    timeTitle: WAYBILL_TIME_TITLES[state],
    time: time.text,
    /** Minutes that somebody waits for: all of them the arrival, the driver also his way back. */
    isAwaited: time.minutes !== undefined && (state === 'ptds_delivering' || (isReturning && role === 'driver')),
    stateName: getWaybillStateDispName(waybill, role),
    colour: role === 'customer' && isShort(waybill) ? SHORT : (WAYBILL_STATE_COLORS[state] ?? ''),
    volumes: `发货方量:${totalVolume}方${isDelivered(state) ? `,签收方量:${signVolume ?? 0}方` : ''}`,
    check: checkOf(waybill, 'ptdct_customer'),
  }
}
