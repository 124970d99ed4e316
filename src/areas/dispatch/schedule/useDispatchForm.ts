import { shallowRef } from 'vue'
import { useScreen } from '@/app/useScreen'
import type { Form } from '@/common/form/useForm'
import { getComparedOrderFields } from '@/common/orders/orderSummary'
import { loadOrderForForm } from '@/common/orders/loadOrderForForm'
import { useBottomActions } from '@/common/page/useBottomActions'
import { confirmUnchanged } from '@/common/record/confirmUnchanged'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import type { Order } from '@/store/records/order'
import { ignoreConflict } from '@/store/requests/requestError'
import { notify } from '@/store/notify'
import { isSame } from '@/util/values'
import { planActions, type PlanAction } from '../plan/planActions'

interface DispatchFormOptions<V> {
  /** The dispatcher's action. The form closes if the state of the order does not allow it. */
  title: PlanAction
  form: Pick<Form<V>, 'validate' | 'update'>
  /** Returns the form values of an order. */
  toFormValues?: (order: Order) => Partial<V>
  /** Called after the form has been filled, and again if another user has changed the order. */
  afterFill?: (order: Order) => unknown
  /** Loads data that the form depends on, such as the plant's settings. The form opens after that. */
  needs?: () => Promise<unknown>
  /** Called if the user submits a form with errors. */
  onInvalid?: () => void
  /** Runs before `send`, for example to ask the user for confirmation. If it resolves to false, nothing is sent. */
  beforeSend?: (order: Order) => boolean | Promise<boolean>
  send: (order: Order) => Promise<unknown>
}

/** Shared logic of the dispatcher's forms: they load the order, have one submit button, and go back after sending. */
export function useDispatchForm<V>(options: DispatchFormOptions<V>): ShownRecord<Order> {
  const { title, form, toFormValues, afterFill, needs, onInvalid, beforeSend, send } = options
  const order = shallowRef<Order>()
  const record = useRecord({ load, current: () => order.value })

  /** Returns the data on which the user's decision is based: the order's visible fields and the initial values. */
  const getComparedFields = (shown: Order) => ({ ...getComparedOrderFields(shown), formValues: toFormValues?.(shown) })

  function allowsAction(candidate: Order): boolean {
    const { menu, buttons } = planActions(candidate)
    return [...menu, ...buttons].includes(title)
  }

  async function load(): Promise<void> {
    const previous = order.value
    const latest = await loadOrderForForm(previous !== undefined, allowsAction, needs)
    order.value = latest
    if (previous && isSame(getComparedFields(previous), getComparedFields(latest))) return
    if (toFormValues) form.update(toFormValues(latest))
    afterFill?.(latest)
  }

  async function submit(): Promise<void> {
    if (!form.validate()) {
      notify('信息填写有误')
      return onInvalid?.()
    }
    if (!(await confirmUnchanged(record, '订单', getComparedFields, beforeSend)) || !order.value) return
    await send(order.value).catch(ignoreConflict)
    screen.goBack()
  }

  const bottomButtons = useBottomActions({ 确定: submit })
  const screen = useScreen(() => ({ title, back: true, bottomButtons: record.current && bottomButtons.value }))
  return record
}
