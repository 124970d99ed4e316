import type { Order, OrderOption } from '@/store/records/order'
import type { TransportDistance } from '@/store/records/project'
import { isSame, lastOf } from '@/util/values'
import type { GuideForm, OrderStageForm } from './guideForm'
import { sharedFields, stageOfOrder } from './ordersToForm'

/** The orders of a pour as the guide shows them. */
export interface GuideOrders {
  taskIDs: string[]
  shared: Partial<GuideForm>
  stages: OrderStageForm[]
}

export function toGuideOrders(
  orders: readonly Order[],
  option: OrderOption,
  distances?: readonly TransportDistance[],
): GuideOrders {
  const last = lastOf(orders)
  return {
    taskIDs: orders.map(({ taskID }) => taskID),
    shared: last ? sharedFields(last, option, distances) : {},
    stages: orders.map((order) => stageOfOrder(order, option)),
  }
}

/** Returns whether the form has other values than an order in the fields that all orders of a pour share. */
export function changesSharedFields(
  order: Order,
  form: GuideForm,
  option: OrderOption,
  distances?: readonly TransportDistance[],
): boolean {
  const saved = sharedFields(order, option, distances)
  return (Object.keys(saved) as (keyof GuideForm)[]).some((key) => !isSame(saved[key], form[key]))
}

/** Returns the reloaded stages with the user's changes applied to them. */
export function mergeUserChanges(
  edited: readonly OrderStageForm[],
  previous: GuideOrders,
  latest: GuideOrders,
): OrderStageForm[] {
  return latest.stages.map((stage, index) => {
    const previousIndex = previous.taskIDs.indexOf(latest.taskIDs[index] ?? '')
    const [editedStage, previousStage] = [edited[previousIndex], previous.stages[previousIndex]]
    if (!editedStage || !previousStage) return stage
    const keys = Object.keys(stage) as (keyof OrderStageForm)[]
    const changed = keys.filter((key) => !isSame(editedStage[key], previousStage[key]))
    return { ...stage, ...Object.fromEntries(changed.map((key) => [key, editedStage[key]])) }
  })
}
