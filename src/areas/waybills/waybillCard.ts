import { WAYBILL_STATE_COLORS, WAYBILL_TIME_TITLES } from '@/config/vocabulary/waybills'
import { checkOf, VOLUME_DIFFERENCE_COLOR } from '@/common/waybills/waybillChecks'
import {
  relevantTime,
  getSignatureText,
  getWaybillStateDispName,
  isDelivered,
  hasVolumeDifference,
  sentVolume,
} from '@/common/waybills/waybillState'
import type { Waybill } from '@/store/records/waybill'
import type { WaybillListRole } from './waybillList'

/** Returns the texts and colors of a waybill's card. */
export function waybillCard(waybill: Waybill, role: WaybillListRole) {
  const { state, signVolume } = waybill
  const time = relevantTime(waybill)
  const signature = isDelivered(state) ? `签收方量:${signVolume ?? 0}方` : getSignatureText(waybill)
  const isReturning = state === 'ptds_returning'
  return {
    timeTitle: WAYBILL_TIME_TITLES[state],
    time: time.text,
    /** Whether to highlight the remaining minutes: until the arrival, and for the driver also until the return. */
    isTimeHighlighted:
      time.minutes !== undefined && (state === 'ptds_delivering' || (isReturning && role === 'driver')),
    stateName: getWaybillStateDispName(waybill, role),
    color:
      role === 'customer' && hasVolumeDifference(waybill)
        ? VOLUME_DIFFERENCE_COLOR
        : (WAYBILL_STATE_COLORS[state] ?? ''),
    volumes: [`发货方量:${sentVolume(waybill)}`, signature].filter(Boolean).join(','),
    check: checkOf(waybill, 'ptdct_customer'),
  }
}
