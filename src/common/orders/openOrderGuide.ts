import { navigation } from '@/app/navigation'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import type { Order, OrderOption } from '@/store/records/order'
import type { Project } from '@/store/records/project'

interface GuideSubject {
  /** The project for which the orders are placed. For an existing order, it's the project of that order. */
  project?: Project
  /** The order to copy, change or approve. */
  order?: Pick<Order, 'taskID'>
}

/** Opens the guide for booking, copying, changing and approving orders. */
export function openOrderGuide(option: OrderOption, { project, order }: GuideSubject): void {
  useOrderStore().setOrderOption(option)
  useProjectStore().setCurProjectInfo(project ?? null)
  if (order) useOrderStore().setOrderOID(order)
  navigation.openRoute('ordercreateguider')
}
