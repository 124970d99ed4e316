import { computed, shallowRef } from 'vue'
import { useDraft } from '@/app/useDraft'
import { useScreen } from '@/app/useScreen'
import { requireSupportedState } from '@/common/form/requireSupportedState'
import { getVisibleOrderFields } from '@/common/orders/orderSummary'
import { useBottomActions } from '@/common/page/useBottomActions'
import { confirmUnchanged, notifyRecordChanged } from '@/common/record/confirmUnchanged'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { ARRANGED_ORDER_STATES } from '@/config/vocabulary/orders'
import { useOrderStore } from '@/store/modules/order'
import type { Order, OrderState } from '@/store/records/order'
import { ignoreFailure } from '@/store/requests/requestError'
import { showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { getCopy, isSame } from '@/util/values'

/** Crews and pumps can be assigned until the order has ended. */
const EDITABLE_STATES: readonly OrderState[] = ['pts_arranging', ...ARRANGED_ORDER_STATES]

interface Arranged {
  order: Order
  /** One for each row to save. `news` has the values of other users that conflict with the user's selection. */
  choices: { id: string; conflictingValues?: object }[]
}

type Choice<T extends Arranged> = T['choices'][number]

interface Arrangement<T extends Arranged> {
  title: string
  /** Loads the order and the options for its rows. */
  load: (orderID: string | undefined) => Promise<T>
  /** The fields of a row that the user can edit. */
  picks: (keyof Choice<T>)[]
  /** Whether another user has just assigned to another row what the user has selected for this one. */
  isTaken?: (choice: Choice<T>, all: T['choices']) => boolean
  save: (choice: Choice<T>, order: Order) => Promise<unknown>
  /** Called after all rows have been saved. */
  apply?: (order: Order) => Promise<unknown>
}

/**
 * Form that assigns crews and pumps to an order. It stays open until all rows have been saved. Fields that the user has
 * not edited take over the changes of other users, which the user sees before saving.
 */
export function useArrangement<T extends Arranged>(arrangement: Arrangement<T>): ShownRecord<T> {
  const { title, load, picks, isTaken, save, apply } = arrangement
  const orders = useOrderStore()
  const loaded = shallowRef<T>()
  /** The rows as they were loaded, and as the user has edited them. */
  let saved: Choice<T>[] = []
  let mine: Choice<T>[] = []
  /** Copies the rows with only their id and the editable fields. */
  const picked = (rows: Choice<T>[]): Choice<T>[] =>
    getCopy(rows.map((row) => Object.fromEntries((['id', ...picks] as const).map((key) => [key, row[key]]))))
  useDraft('arrangement', {
    read: () => ({ saved, mine: picked(mine) }),
    isFilled: () => !isSame(picked(mine), saved),
    restore: (kept) => ({ saved, mine } = kept),
  })
  const record = useRecord({ load: loadArrangement, held: () => loaded.value })

  async function loadArrangement(): Promise<void> {
    const now = await load(orders.getOrderOID)
    requireSupportedState(EDITABLE_STATES.includes(now.order.state))
    const before = saved
    saved = picked(now.choices)
    for (const choice of now.choices) {
      const [own, old] = [mine, before].map((rows) => rows.find(({ id }) => id === choice.id))
      if (own && old) keepUserChoices(own, old, choice)
    }
    // After a restart, the user has not seen these conflicts yet.
    if (!loaded.value && now.choices.some(({ conflictingValues }) => conflictingValues)) notifyRecordChanged('安排')
    mine = now.choices
    loaded.value = now
  }

  function keepUserChoices(mine: Choice<T>, old: Choice<T>, now: Choice<T>): void {
    for (const key of picks.filter((pick) => !isSame(mine[pick], old[pick]))) {
      const isContested = !isSame(now[key], old[key]) && !isSame(now[key], mine[key])
      if (isContested) now.conflictingValues = { ...now.conflictingValues, [key]: now[key] }
      now[key] = mine[key]
    }
  }

  /** What the user's decision is based on: the visible fields of the order, and the selected crews. */
  const getVisibleFields = ({ order, choices }: T) => ({
    ...getVisibleOrderFields(order),
    choices: picked(choices),
  })

  async function confirm(): Promise<void> {
    if (!(await confirmUnchanged(record, '安排', getVisibleFields)) || !loaded.value) return
    const { order, choices } = getCopy(loaded.value)
    if (choices.some((choice) => choice.conflictingValues || isTaken?.(choice, choices)))
      return notifyRecordChanged('安排')
    if (!(await runSequentially(choices.map((choice) => () => save(choice, order))))) return
    await apply?.(order)
    showAlert({ title, message: '安排成功', kind: 'success', closesAfter: 1000 })
    orders.refreshOrder({ id: order.taskID }).catch(DebugLog.log)
    screen.goBack()
  }

  const hasWork = computed(() => loaded.value && (apply || loaded.value.choices.length > 0))
  const bottomButtons = useBottomActions({ 确认: confirm })
  const screen = useScreen(() => ({ title, back: true, ...(hasWork.value && { bottomButtons: bottomButtons.value }) }))
  return record
}

/** Saves one row after the other, and continues after a failure. Resolves to whether all rows were saved. */
async function runSequentially(saves: readonly (() => Promise<unknown>)[]): Promise<boolean> {
  let isDone = true
  for (const save of saves) {
    const isSaved = await save().then(() => true, ignoreFailure)
    if (!isSaved) isDone = false
  }
  return isDone
}
