import { ApiEndpoints } from '@/config/endpoints'
import { OPEN_WAYBILL_STATES } from '@/config/vocabulary/waybills'
import type { Waybill } from '@/store/records/waybill'
import { request } from '@/store/requests/request'

/** Cancelled waybills are not found. */
const SEARCHED_STATES = [...OPEN_WAYBILL_STATES, 'ptds_completed']

/** Returns the waybill with exactly this number, or a message for the user. Does not change the store's list. */
export async function findWaybill(taskDetailNo: string, signal?: AbortSignal): Promise<Waybill | string> {
  const { data } = await request<Waybill[]>(
    { data: { limit: 10, filter: { state: SEARCHED_STATES, taskDetailNo } }, signal },
    { url: ApiEndpoints.PRD_TASK_DETAIL_QUERY_URL, prefix: 'waybill:', expects: 'rows' },
  )
  if (!data.length) return '货单号不存在'
  return data.find((waybill) => waybill.taskDetailNo === taskDetailNo) ?? '请输入完整货单号'
}
