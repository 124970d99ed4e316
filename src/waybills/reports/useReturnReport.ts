import { restoreReports } from '@/common/reports/useReportLimit'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useLoginStore } from '@/store/modules/login'
import type { WaybillAndOrder } from '../useCurrentWaybill'
import { returnMessage, type LoadReturn } from './loadReturn'

/**
 * Reports what a site did not take, and leaves the form. A phone sends one such report for a waybill, whoever uses it.
 */
export function useReturnReport(): (load: WaybillAndOrder, values: LoadReturn) => Promise<void> {
  restoreReports('lastReportReturn')
  return async (load, values) => {
    const message = returnMessage(load, values, useLoginStore().getUserRoleGroup?.title)
    await runFlow(FlowTable.common.sendReportReturn, () => ({ mCreateMsgBody: () => message }))
  }
}
