import { computed, shallowRef } from 'vue'
import { useDraft } from '@/app/useDraft'
import { useScreen } from '@/app/useScreen'
import { requireSupportedState } from '@/common/form/requireSupportedState'
import { getComparedOrderFields } from '@/common/orders/orderSummary'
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

/** Crews and pumps can be assigned from the approval of an order until its end. */
const EDITABLE_STATES: readonly OrderState[] = ['pts_arranging', ...ARRANGED_ORDER_STATES]

interface ArrangementData {
  order: Order
  /** One for each row to save. `conflictingValues` has changes by others to fields that this user has edited. */
  choices: { id: string; conflictingValues?: object }[]
}

type Choice<T extends ArrangementData> = T['choices'][number]

interface ArrangementOptions<T extends ArrangementData> {
  title: string
  /** Loads the order and the options for its rows. */
  load: (orderID: string | undefined) => Promise<T>
  /** The fields of a row that the user can edit. */
  editableFields: (keyof Choice<T>)[]
  /** Returns whether another row has the newly selected car, because another user has just assigned it there. */
  isTaken?: (choice: Choice<T>, all: T['choices']) => boolean
  save: (choice: Choice<T>, order: Order) => Promise<unknown>
  /** Called when all rows have been saved. */
  afterSave?: (order: Order) => Promise<unknown>
}

/**
 * Form that assigns crews and pumps to an order. It stays open until all rows have been saved.
 *
 * The order is reloaded before anything is sent. Fields that the user has not edited then show the latest values. If
 * another user has changed the order, nothing is sent, and the user can check the form first.
 */
export function useArrangement<T extends ArrangementData>(options: ArrangementOptions<T>): ShownRecord<T> {
  const { title, load, editableFields, isTaken, save, afterSave } = options
  const orders = useOrderStore()
  const loaded = shallowRef<T>()
  /** The rows as they were loaded, and as the user has edited them. */
  let savedRows: Choice<T>[] = []
  let editedRows: Choice<T>[] = []
  /** Copies the rows with only their id and the editable fields. */
  const copyEditable = (rows: Choice<T>[]): Choice<T>[] =>
    getCopy(rows.map((row) => Object.fromEntries((['id', ...editableFields] as const).map((key) => [key, row[key]]))))
  useDraft('arrangement', {
    read: () => ({ saved: savedRows, mine: copyEditable(editedRows) }),
    isFilled: () => !isSame(copyEditable(editedRows), savedRows),
    restore: (draft) => ({ saved: savedRows, mine: editedRows } = draft),
  })
  const record = useRecord({ load: loadArrangement, current: () => loaded.value })

  async function loadArrangement(): Promise<void> {
    const latest = await load(orders.getOrderOID)
    requireSupportedState(EDITABLE_STATES.includes(latest.order.state))
    const previous = savedRows
    savedRows = copyEditable(latest.choices)
    for (const choice of latest.choices) {
      const [userRow, previousRow] = [editedRows, previous].map((rows) => rows.find(({ id }) => id === choice.id))
      if (userRow && previousRow) keepUserInput(userRow, previousRow, choice)
    }
    // After a restart, the user has not seen these conflicts yet.
    if (!loaded.value && latest.choices.some(({ conflictingValues }) => conflictingValues)) notifyRecordChanged('安排')
    editedRows = latest.choices
    loaded.value = latest
  }

  function keepUserInput(userRow: Choice<T>, previousRow: Choice<T>, latestRow: Choice<T>): void {
    for (const key of editableFields.filter((field) => !isSame(userRow[field], previousRow[field]))) {
      const isConflict = !isSame(latestRow[key], previousRow[key]) && !isSame(latestRow[key], userRow[key])
      if (isConflict) latestRow.conflictingValues = { ...latestRow.conflictingValues, [key]: latestRow[key] }
      latestRow[key] = userRow[key]
    }
  }

  /** Returns the data on which the user's decision is based: the order's visible fields, and the selected crews. */
  const getComparedFields = ({ order, choices }: T) => ({
    ...getComparedOrderFields(order),
    choices: copyEditable(choices),
  })

  async function submit(): Promise<void> {
    if (!(await confirmUnchanged(record, '安排', getComparedFields)) || !loaded.value) return
    const { order, choices } = getCopy(loaded.value)
    if (choices.some((choice) => choice.conflictingValues || isTaken?.(choice, choices)))
      return notifyRecordChanged('安排')
    if (!(await runSequentially(choices.map((choice) => () => save(choice, order))))) return
    await afterSave?.(order)
    showAlert({ title, message: '安排成功', kind: 'success', closesAfter: 1000 })
    orders.refreshOrder({ id: order.taskID }).catch(DebugLog.log)
    screen.goBack()
  }

  /** Whether there is anything to send. An order without rows has at most the request of `afterSave`. */
  const canSave = computed(() => loaded.value && (afterSave || loaded.value.choices.length > 0))
  const bottomButtons = useBottomActions({ 确认: submit })
  const screen = useScreen(() => ({ title, back: true, ...(canSave.value && { bottomButtons: bottomButtons.value }) }))
  return record
}

/** Saves one row after the other, and continues after a failure. Resolves to whether all rows were saved. */
async function runSequentially(saves: readonly (() => Promise<unknown>)[]): Promise<boolean> {
  let areAllSaved = true
  for (const save of saves) {
    const isSaved = await save().then(() => true, ignoreFailure)
    if (!isSaved) areAllSaved = false
  }
  return areAllSaved
}
