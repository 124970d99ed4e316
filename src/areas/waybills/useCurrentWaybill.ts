import { shallowRef, type ShallowRef } from 'vue'
import { usePlantRefresh } from '@/common/page/usePlantRefresh'
import { retryUntilLoaded } from '@/common/page/retryUntilLoaded'
import { useSettings, type ScreenSettings } from '@/common/page/useSettings'
import { MINUTE_MS, useTimedRefresh } from '@/common/page/useTimedRefresh'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { useDriverStore } from '@/store/modules/driver'
import { useOrderStore } from '@/store/modules/order'
import { useReconciliationStore } from '@/store/modules/reconciliation'
import { useWaybillStore } from '@/store/modules/waybill'
import type { Order } from '@/store/records/order'
import type { ReconciliationResult, Waybill } from '@/store/records/waybill'
import { notify } from '@/store/notify'
import { runInBackground } from '@/store/requests/background'
import { WAYBILL_SETTINGS, type WaybillSettings } from './waybillFields'

export interface WaybillAndOrder {
  waybill: Waybill
  order: Order
}

/** A waybill from the previous screen whose order is still loading. */
interface WaybillPreview {
  waybill: Waybill
  order?: Order
}

interface CurrentWaybill {
  record: ShownRecord<WaybillAndOrder, WaybillPreview>
  settings: ScreenSettings<WaybillSettings>
  /** Results of the reconciliation, by party. */
  reconciliation: Readonly<ShallowRef<ReconciliationResult | undefined>>
  /**
   * Reloads the waybill's row in the list, and the reconciliation. `record` needs no reload after a successful action,
   * which has already updated it.
   */
  reloadRowAndReconciliation: () => Promise<unknown>
}

/** Loads the waybill that the previous screen selected, and all other data that its page needs. */
export function useCurrentWaybill(): CurrentWaybill {
  const refreshPlant = usePlantRefresh()
  const record = useRecord({
    async load() {
      refreshPlant()
      await loadWaybill(() => void loadReconciliation())
    },
    current: getStoredWaybill,
    preview(): WaybillPreview | undefined {
      const { getAllWaybill, getWaybillOID } = useWaybillStore()
      // Drivers may also come from their home page, which shows the current waybill.
      const knownWaybills = [...getAllWaybill, useDriverStore().getDriverDutyMixerWaybill]
      const waybill = knownWaybills.find((known) => known?.taskDetailID === getWaybillOID)
      return waybill ? { waybill } : undefined
    },
  })

  // The page shows the minutes until the truck arrives.
  useTimedRefresh(
    () => runInBackground(updateWaybill),
    MINUTE_MS,
    () => record.current !== undefined,
  )

  const settings = useSettings<WaybillSettings>(['system', 'app'], WAYBILL_SETTINGS)

  const reconciliation = shallowRef<ReconciliationResult>()

  const loadReconciliation = retryUntilLoaded(async () => {
    const { taskDetailID, checking = {} } = useWaybillStore().getWaybillInfo
    // The service returns the results of all parties, whatever the type.
    const data = { type: 'ptdct_customer', prdTaskDetailSid: taskDetailID } as const
    const reply = await useReconciliationStore().fetchTaskDetailInfo({ data })
    reconciliation.value = reply.datas?.data?.data ?? undefined
    if (!reconciliation.value && Object.values(checking).includes('ptdccs_abnormal')) notify('货单详情获取失败')
  })

  async function reloadRowAndReconciliation() {
    await runFlow(FlowTable.mixer_drivers.refreshWaybillByOID)
    await loadReconciliation()
  }

  return { record, settings, reconciliation, reloadRowAndReconciliation }
}

function updateWaybill(): Promise<unknown> {
  const { fetchWaybillInfo, getWaybillOID } = useWaybillStore()
  return fetchWaybillInfo({ id: getWaybillOID })
}

/** Loads the selected waybill and its order. Rejects if the store then lacks one of them, so the page can retry. */
export async function loadWaybill(onWaybillLoaded?: () => void): Promise<WaybillAndOrder> {
  const { failure } = await runFlow(FlowTable.mixer_drivers.fetchWaybillInfo, {}, { fetchWaybillInfo: onWaybillLoaded })
  const stored = getStoredWaybill()
  if (!stored) throw failure ?? new Error('the waybill could not be read')
  return stored
}

/** Returns the selected waybill if the store has both it and its order. */
export function getStoredWaybill(): WaybillAndOrder | undefined {
  const { getWaybillInfo, getWaybillOID } = useWaybillStore()
  const [waybill, order] = [getWaybillInfo as Waybill, useOrderStore().getOrderInfo]
  const isCurrent = waybill.taskDetailID === getWaybillOID && waybill.taskID === order?.taskID
  return isCurrent ? { waybill, order } : undefined
}
