import { navigation } from '@/app/navigation'
import { isOnDuty } from '@/common/orders/customerDuty'
import { openOrderGuide } from '@/common/orders/openOrderGuide'
import type { WorkAction } from '../duty/ActionToolbar.vue'
import { useRightStore } from '@/store/modules/right'
import { useWaybillStore } from '@/store/modules/waybill'
import type { Order } from '@/store/records/order'
import type { Project } from '@/store/records/project'
import type { Waybill, WaybillState } from '@/store/records/waybill'
import type { SelectedOrder } from './useSelectedOrder'

const ARRIVED_STATES: readonly WaybillState[] = ['ptds_delaying', 'ptds_unloading', 'ptds_returning']
const SIGNABLE_STATES: readonly WaybillState[] = ['ptds_delivering', ...ARRIVED_STATES]

export function canOrder(): boolean {
  return useRightStore().judgeHasRight('%group-login%.add-order')
}

/** The action that books an order for a project. It is also available while the project has no running orders. */
export function orderingAction(project: Project | undefined): WorkAction {
  return {
    title: '下单',
    icon: 'create_order',
    enabled: canOrder(),
    action: () => openOrderGuide('create', { project }),
  }
}

/** The customer's actions on the selected order and waybill. */
export function siteActions(
  order: Order,
  { waybill }: Pick<SelectedOrder, 'waybill'>,
  changeDuty: () => unknown,
): WorkAction[] {
  const { judgeHasRight } = useRightStore()
  const [dutyTitle, dutyIcon] = isOnDuty(order) ? ['休班', 'off_duty'] : ['当班', 'on_duty']
  const isSuspended = order.state === 'pts_suspending'
  const isInState = (states: readonly WaybillState[]) => waybill !== undefined && states.includes(waybill.state)

  return [
    { title: dutyTitle, icon: dutyIcon, action: changeDuty },
    isSuspended
      ? { title: '恢复', icon: 'resume', action: () => navigation.openRoute('resumeorder') }
      : { title: '追加', icon: 'add', action: () => navigation.openRoute('amountreport') },
    {
      title: '反馈',
      icon: 'report',
      enabled: judgeHasRight('construction-login.order-report'),
      action: () => navigation.openRoute('orderreport'),
    },
    {
      title: '签收',
      icon: 'sign',
      enabled: isInState(SIGNABLE_STATES),
      action: () => {
        if (!waybill) return
        useWaybillStore().setWaybillOID(waybill)
        navigation.openRoute('waybillsign')
      },
    },
    ...(judgeHasRight('construction-login.goto-waybill-pdf')
      ? [
          {
            title: '小票',
            icon: 'waybill_ticket',
            enabled: isInState(ARRIVED_STATES),
            action: () => waybill && showTicket(waybill),
          },
        ]
      : []),
    // The "pfd" is not a mistake here: the servers misspell the name of this right.
    ...(judgeHasRight('construction-login.goto-proportion-pfd')
      ? [{ title: '配比', icon: 'proportion_ticket', action: () => showMixDesign(order) }]
      : []),
  ]
}

function showTicket({ taskDetailID, taskDetailNo }: Waybill): void {
  navigation.openRoute('pdfviewer', { type: 'taskDetail', pageName: taskDetailNo, taskDetailID })
}

function showMixDesign({ taskID, taskNo }: Order): void {
  navigation.openRoute('pdfviewer', { type: 'task', pageName: taskNo, taskID })
}
