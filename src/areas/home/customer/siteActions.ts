import { navigation } from '@/app/navigation'
import { isOnDuty } from '@/common/orders/customerDuty'
import { openOrderGuide } from '@/common/orders/openOrderGuide'
import type { WorkAction } from '../duty/ActionToolbar.vue'
import { useRightStore } from '@/store/modules/right'
import { useWaybillStore } from '@/store/modules/waybill'
import type { Order } from '@/store/records/order'
import type { Project } from '@/store/records/project'
import type { Waybill, WaybillState } from '@/store/records/waybill'

const AT_SITE: readonly WaybillState[] = ['ptds_delaying', 'ptds_unloading', 'ptds_returning']
const SIGNABLE: readonly WaybillState[] = ['ptds_delivering', ...AT_SITE]

export function mayOrder(): boolean {
  return useRightStore().judgeHasRight('%group-login%.add-order')
}

/** The action that books an order for a project. It is also offered while the project has no running orders. */
export function orderingAction(project: Project | undefined): WorkAction {
  return {
    title: '下单',
    icon: 'create_order',
    enabled: mayOrder(),
    act: () => openOrderGuide('create', { project }),
  }
}

/** The customer's actions on the selected order and waybill. */
export function siteActions(order: Order, waybill: Waybill | undefined, changeDuty: () => unknown): WorkAction[] {
  const { judgeHasRight } = useRightStore()
  const [dutyTitle, dutyIcon] = isOnDuty(order) ? ['休班', 'off_duty'] : ['当班', 'on_duty']
  const isSuspended = order.state === 'pts_suspending'
  const isIn = (states: readonly WaybillState[]) => waybill !== undefined && states.includes(waybill.state)

  return [
    { title: dutyTitle, icon: dutyIcon, act: changeDuty },
    isSuspended
      ? { title: '恢复', icon: 'resume', act: () => navigation.openRoute('resumeorder') }
      : { title: '追加', icon: 'add', act: () => navigation.openRoute('amountreport') },
    {
      title: '反馈',
      icon: 'report',
      enabled: judgeHasRight('construction-login.order-report'),
      act: () => navigation.openRoute('orderreport'),
    },
    { title: '签收', icon: 'sign', enabled: isIn(SIGNABLE), act: () => waybill && signFor(waybill) },
    ...(judgeHasRight('construction-login.goto-waybill-pdf')
      ? [{ title: '小票', icon: 'waybill_ticket', enabled: isIn(AT_SITE), act: () => waybill && showTicket(waybill) }]
      : []),
    ...(judgeHasRight('construction-login.goto-proportion-pfd')
      ? [{ title: '配比', icon: 'proportion_ticket', act: () => showMix(order) }]
      : []),
  ]
}

function signFor(waybill: Waybill): void {
  useWaybillStore().setWaybillOID(waybill)
  navigation.openRoute('waybillsign')
}

function showTicket({ taskDetailID, taskDetailNo }: Waybill): void {
  navigation.openRoute('pdfviewer', { type: 'taskDetail', pageName: taskDetailNo, taskDetailID })
}

function showMix({ taskID, taskNo }: Order): void {
  navigation.openRoute('pdfviewer', { type: 'task', pageName: taskNo, taskID })
}
