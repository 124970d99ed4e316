import type { OrderAlteration } from '@/store/records/order'
import { IsoDateUtil } from '@/util/isoDateUtil'

interface AlterationCard {
  /** Result of the request; undefined while it is pending. */
  state?: keyof typeof ALTERATION_COLORS
  /** Empty values are undefined, so that they get no row. */
  request: { changes?: string; remark?: string }
  /** Shown when the card is unfolded. */
  details: { creatorName?: string; result?: string; processorName?: string }
}

export const ALTERATION_COLORS = {
  已同意: 'color_order_status_formulating',
  已撤回: 'color_order_status_done',
  失效: 'color_order_status_done',
  已拒绝: 'color_order_status_suspend',
}

export function alterationCard(alteration: OrderAlteration): AlterationCard {
  const { message, remark, creatorName, processorName, processTime, processResult, processRemark } = alteration
  // The server appends the reason to the message, but the card has a row for it.
  const request = { changes: message?.split('，变更原因')[0] || undefined, remark: remark || undefined }
  if (!IsoDateUtil.judgeDateIsValid(processTime)) return { request, details: { creatorName } }

  const decision = [processResult === 1 ? '已同意' : '已拒绝', processRemark].filter(Boolean).join(', ')
  const result = `${decision} ${IsoDateUtil.time2NoYearLocalTimeMinute(processTime)}`
  return { state: stateOf(processResult, processRemark), request, details: { creatorName, result, processorName } }
}

/** The server marks withdrawn and expired requests as refused, and gives the reason in the remark. */
function stateOf(result: number | undefined, remark: string | undefined): AlterationCard['state'] {
  if (result) return '已同意'
  if (remark === '撤回变更') return '已撤回'
  return remark === '失效' ? '失效' : '已拒绝'
}
