import { shallowRef } from 'vue'
import { useScreen } from '@/app/useScreen'
import type { Form } from '@/common/form/useForm'
import { getVisibleOrderFields } from '@/common/orders/orderSummary'
import { loadOrderForForm } from '@/common/orders/loadOrderForForm'
import { useBottomActions } from '@/common/page/useBottomActions'
import { confirmUnchanged } from '@/common/record/confirmUnchanged'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import type { Order } from '@/store/records/order'
import { ignoreConflict } from '@/store/requests/outcome'
import { notify } from '@/store/notify'
import { isSame } from '@/util/values'
import { planActions, type PlanAction } from '../plan/planActions'

interface Operation<V> {
  /** The form's action, which the order's state may no longer allow. */
  title: PlanAction
  form: Pick<Form<V>, 'validate' | 'update'>
  /** What the order has already said about the form's fields. */
  known?: (order: Order) => Partial<V>
  /** Called when the form has been filled with that, and again after a colleague has changed the order. */
  afterFill?: (order: Order) => unknown
  /** Asks for what the form goes by, such as the plant's settings: it opens once that is known. */
  needs?: () => Promise<unknown>
  /** Called after the user has tried to send a form with errors. */
  refused?: () => void
  /** Asks the user what has to be asked before the form is sent. */
  agrees?: (order: Order) => boolean | Promise<boolean>
  send: (order: Order) => Promise<unknown>
}

/** What the dispatcher's forms share: they load the order again, send by one button and then go back. */
export function useDispatchForm<V>(operation: Operation<V>): ShownRecord<Order> {
  const { title, form, known, afterFill, needs, refused, agrees, send } = operation
  const order = shallowRef<Order>()
  const record = useRecord({ load, held: () => order.value })

  /** What the user decides about: the order's terms, and what the form began with. */
  const getVisibleFields = (shown: Order) => ({ ...getVisibleOrderFields(shown), known: known?.(shown) })

  function offersIt(one: Order): boolean {
    const { menu, buttons } = planActions(one)
    return [...menu, ...buttons].includes(title)
  }

  async function load(): Promise<void> {
    const seen = order.value
    const now = await loadOrderForForm(seen !== undefined, offersIt, needs)
    order.value = now
    if (seen && isSame(getVisibleFields(seen), getVisibleFields(now))) return
    if (known) form.update(known(now))
    afterFill?.(now)
  }

  async function confirm(): Promise<void> {
    if (!form.validate()) {
      notify('信息填写有误')
      return refused?.()
    }
    if (!(await confirmUnchanged(record, '订单', getVisibleFields, agrees)) || !order.value) return
    await send(order.value).catch(ignoreConflict)
    screen.goBack()
  }

  const bottomButtons = useBottomActions({ 确定: confirm })
  const screen = useScreen(() => ({ title, back: true, bottomButtons: record.held && bottomButtons.value }))
  return record
}
