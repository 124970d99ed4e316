import { RECONCILIATION_STATE_NAMES } from '@/config/vocabulary/otherRecords'
import { WAYBILL_STATE_COLORS, WAYBILL_TIME_TITLES } from '@/config/vocabulary/waybills'
import { getWaybillStateDispName } from '@/flow/steps/waybill'
import type { Waybill } from '@/store/records/waybill'
import { currentTime } from './waybillTime'
import type { WaybillListRole } from './waybillList'

/** What a card tells besides the waybill's own fields. */
export function waybillCard(waybill: Waybill, role: WaybillListRole) {
  const { state, totalVolume, signVolume, checking } = waybill
  const time = currentTime(waybill)
  const stateName = getWaybillStateDispName(waybill)
  const isReturning = state === 'ptds_returning'
  const isDelivered = isReturning || state === 'ptds_completed'
  return {
    timeTitle: WAYBILL_TIME_TITLES[state],
    time: time.text,
    /** Minutes that somebody waits for: all of them the arrival, the driver also his way back. */
    isAwaited: time.isMinutes && (state === 'ptds_delivering' || (isReturning && role === 'driver')),
    stateName,
    colour: stateName === '异常签收' ? 'color_waybill_status_exception_delivery' : WAYBILL_STATE_COLORS[state],
    volumes: `发货方量:${totalVolume}方${isDelivered ? `,签收方量:${signVolume ?? 0}方` : ''}`,
    check: checkOf(checking?.ptdct_customer),
  }
}

const checkColours = { 未对账: '#9a9a9a', 已对账: '#44d7b6', 对账异常: '#e66159' }

function checkOf(state: keyof typeof RECONCILIATION_STATE_NAMES | null | undefined) {
  const name = RECONCILIATION_STATE_NAMES[state ?? '']
  return { name, colour: checkColours[name] }
}
