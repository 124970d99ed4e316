import { shallowRef, type ShallowRef } from 'vue'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { EventNames } from '@/flow/eventNames'
import { FlowTable } from '@/flow/flowTable'
import { funcFetchRmcmanufacturer } from '@/flow/steps/app'
import { runFlow } from '@/flow/runFlow'
import { AppBus } from '@/store/appBus'
import { useOrderStore } from '@/store/modules/order'
import { useReconciliationStore } from '@/store/modules/reconciliation'
import { useWaybillStore } from '@/store/modules/waybill'
import type { Order } from '@/store/records/order'
import type { ReconciliationResult, Waybill } from '@/store/records/waybill'
import { useSettings } from '@/store/settings'
import { tell } from '@/store/tell'
import { DebugLog } from '@/util/debugLog'
import { WAYBILL_SETTINGS, type WaybillSettings } from './waybillFields'

export interface WaybillAndOrder {
  waybill: Waybill
  order: Order
}

/** As a list has it, the order still on its way. */
interface KnownWaybill {
  waybill: Waybill
  order?: Order
}

interface CurrentWaybill {
  record: ShownRecord<WaybillAndOrder, KnownWaybill>
  settings: Readonly<WaybillSettings>
  /** What the parties found who checked the load. */
  findings: Readonly<ShallowRef<ReconciliationResult | undefined>>
  /** Brings waybill and list up to date after an action. */
  update: () => Promise<unknown>
}

/** The waybill that the last screen chose, and all that its page needs besides. */
export function useCurrentWaybill(): CurrentWaybill {
  const record = useRecord({
    async load() {
      void funcFetchRmcmanufacturer(AppBus.vm)
      await runFlow(FlowTable.mixer_drivers.fetchWaybillInfo, undefined, {
        [EventNames.eFetchWaybillInfo]: () => void fetchFindings(),
      })
    },
    held: heldWaybill,
    known(): KnownWaybill | undefined {
      const { getAllWaybill, getWaybillOID } = useWaybillStore()
      const waybill = getAllWaybill.find(({ taskDetailID }) => taskDetailID === getWaybillOID)
      return waybill && { waybill }
    },
  })

  const settings = useSettings<WaybillSettings>(['system', 'app'], WAYBILL_SETTINGS)

  const findings = shallowRef<ReconciliationResult>()

  async function fetchFindings() {
    const data = { type: 'ptdct_customer', prdTaskDetailSid: useWaybillStore().getWaybillInfo.taskDetailID } as const
    const reply = await useReconciliationStore().fetchTaskDetailInfo({ data }).catch(DebugLog.log)
    if (!reply) return
    findings.value = reply.datas?.data?.data ?? undefined
    if (!findings.value) tell('货单详情获取失败')
  }

  async function update() {
    await runFlow(FlowTable.mixer_drivers.refreshWaybillByOID)
    await fetchFindings()
  }

  return { record, settings, findings, update }
}

/** The chosen waybill, while the store has it together with its order. */
export function heldWaybill(): WaybillAndOrder | undefined {
  const { getWaybillInfo, getWaybillOID } = useWaybillStore()
  const [waybill, order] = [getWaybillInfo as Waybill, useOrderStore().getOrderInfo]
  const isCurrent = waybill.taskDetailID === getWaybillOID && waybill.taskID === order?.taskID
  return isCurrent ? { waybill, order } : undefined
}
