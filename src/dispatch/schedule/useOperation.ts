import { shallowRef } from 'vue'
import { navigation } from '@/app/navigation'
import { useScreen } from '@/app/useScreen'
import { servesRecord } from '@/common/form/servesState'
import { useBottomActions } from '@/common/page/useBottomActions'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { orMovedOn } from '@/store/requests/sent'
import { tell } from '@/store/tell'
import { planActions, type PlanAction } from '../plan/planActions'

interface Operation {
  /** The form's action, which the order's state may no longer allow. */
  title: PlanAction
  /** Fills the form with what the order has already, once it is loaded. */
  prefill?: (order: Order) => void
  validate: () => boolean
  /** Called after the user has tried to send a form with errors. */
  refused?: () => void
  /** Sends the form; false means that the user has changed his mind. */
  send: (order: Order) => Promise<unknown>
}

/** What the dispatcher's forms share: they load the order again, send by one button and then go back. */
export function useOperation({ title, prefill, validate, refused, send }: Operation): ShownRecord<Order> {
  const orders = useOrderStore()
  const order = shallowRef<Order>()
  const record = useRecord({ load, held: () => order.value })

  async function load(): Promise<void> {
    const { data } = await orders.fetchOrderByOID({ id: orders.getOrderOID })
    const { menu, buttons } = planActions(data)
    if (!servesRecord([...menu, ...buttons].includes(title))) return navigation.goBack()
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
