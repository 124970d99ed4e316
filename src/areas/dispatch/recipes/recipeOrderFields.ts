import { OrderTables } from '@/config/vocabulary/orders'
import type { Order } from '@/store/records/order'
import { IsoDateUtil } from '@/util/isoDateUtil'

export const RECIPE_ORDER_TITLES = {
  projectName: '工程名称',
  taskNo: '订单编号',
  constructionSite: '施工部位',
  state: '订单状态',
  strengthNo: '强度编号',
  scheduledCa: '计划方量',
  statisticsCa: '发货方量',
  signVolume: '签收方量',
  arrangeTime: '计划时间',
}

/** Returns the fields of an order that the laboratory needs. */
export function recipeOrderFields(order: Order): Record<keyof typeof RECIPE_ORDER_TITLES, string> {
  const volume = (value: number | undefined) => `${value ?? 0}方`
  return {
    projectName: order.projectName,
    taskNo: order.taskNo,
    constructionSite: order.constructionSite,
    state: OrderTables.order_status[order.state] ?? '',
    strengthNo: order.strengthNo,
    scheduledCa: volume(order.scheduledCa),
    statisticsCa: volume(order.statisticsCa),
    signVolume: volume(order.signVolume),
    arrangeTime: IsoDateUtil.time2LocalTime(order.arrangeTime),
  }
}
