import { shallowRef } from 'vue'
import { useScreen } from '@/app/useScreen'
import { servesRecord } from '@/common/form/servesState'
import { useBottomActions } from '@/common/page/useBottomActions'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { AppBus } from '@/store/appBus'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { orMovedOn } from '@/store/requests/moves'
import { tell } from '@/store/tell'
import { planActions, type PlanAction } from '../plan/planActions'

interface Operation {
  /** One that the order's state may not have any more. */
  title: PlanAction
  /** Takes over what the order has already, once it is there. */
  prefill?: (order: Order) => void
  validate: () => boolean
  /** After a form that was not in order. */
  refused?: () => void
  /** Sends the form; false when the user has thought better of it. */
  send: (order: Order) => Promise<unknown>
}

/** What the dispatcher's forms share that change an order: the order as it is now, one button, and the way back. */
export function useOperation({ title, prefill, validate, refused, send }: Operation): ShownRecord<Order> {
  const orders = useOrderStore()
  const order = shallowRef<Order>()
  const record = useRecord({ load, held: () => order.value })

  async function load(): Promise<void> {
    const { data } = await orders.fetchOrderByOID({ id: orders.getOrderOID })
    const { menu, buttons } = planActions(data)
    if (!servesRecord([...menu, ...buttons].includes(title))) return AppBus.vm.goBack()
    order.value = data
    prefill?.(data)
  }

  async function confirm(): Promise<void> {
    if (!validate()) {
      tell('信息填写有误')
      return refused?.()
    }
    if (!order.value) return
    if ((await send(order.value).catch(orMovedOn)) === false) return
    screen.goBack()
  }

  const bottomButtons = useBottomActions({ 确定: confirm })
  const screen = useScreen(() => ({ title, back: true, bottomButtons: record.held && bottomButtons.value }))
  return record
}
