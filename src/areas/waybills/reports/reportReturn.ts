import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useLoginStore } from '@/store/modules/login'
import type { WaybillAndOrder } from '../useCurrentWaybill'
import { returnMessage, type ReturnedLoad } from './returnedLoad'

/**
 * Reports the returned concrete and closes the form. Each phone can report a waybill only once, unless the user withdraws
 * the report.
 */
export async function reportReturn(waybillAndOrder: WaybillAndOrder, values: ReturnedLoad): Promise<void> {
  const message = returnMessage(waybillAndOrder, values, useLoginStore().getUserRoleGroup?.title)
  await runFlow(FlowTable.common.sendReportReturn, { sendReportReturn: () => ({ mCreateMsgBody: () => message }) })
}
