import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useLoginStore } from '@/store/modules/login'
import type { WaybillAndOrder } from '../useCurrentWaybill'
import { returnMessage, type ReturnedLoad } from './returnedLoad'

/** Reports what a site did not take, once for each waybill on this phone, and leaves the form. */
export async function reportReturn(load: WaybillAndOrder, values: ReturnedLoad): Promise<void> {
  const message = returnMessage(load, values, useLoginStore().getUserRoleGroup?.title)
  await runFlow(FlowTable.common.sendReportReturn, { sendReportReturn: () => ({ mCreateMsgBody: () => message }) })
}
