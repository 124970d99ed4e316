import { AppBus } from '@/store/appBus'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import type { Order, OrderOption } from '@/store/records/order'
import type { Project } from '@/store/records/project'

interface GuideSubject {
  /** New orders go under its contract: of an order that is copied, its own project and no other. */
  project?: Project
  /** The order to copy, change or approve. */
  order?: Pick<Order, 'taskID'>
}

/** Opens the guide through which orders are booked, copied, changed and approved. */
export function openOrderGuide(option: OrderOption, { project, order }: GuideSubject): void {
  const { vm } = AppBus
  useOrderStore().setOrderOption(option)
  useProjectStore().setCurProjectInfo(project ?? null)
  if (order) useOrderStore().setOrderOID(order)
  vm.openRoute('ordercreateguider')
}
