import { computed, nextTick, reactive, ref, shallowRef, type ComputedRef, type InjectionKey, type Ref } from 'vue'
import { useDraft, type DiscardQuestion } from '@/app/useDraft'
import { getCopy, isSame } from '@/util/values'
import type { Rule } from './rules'
import { useTrackedInput } from './useTrackedInput'

/** Properties of a field. They may depend on the form's current values. */
export interface FieldSpec<V> {
  label?: string
  /** Only shows a star. Add a rule to check the field. */
  required?: boolean
  /** A hidden field is not checked. */
  visible?: boolean
  /** The text of the first rule that fails is shown below the field. */
  rules?: readonly Rule<V>[]
}

export type FieldSpecs<V> = { [K in keyof V]?: FieldSpec<V[K]> }

/** Properties that a form row needs to show a field. */
export interface FormField {
  label: string
  required: boolean
  visible: boolean
  error: string
  /** Checks the field and updates its error. Missing if the row doesn't belong to a form (`plainField`). */
  check?: () => unknown
}

/** Returns the properties of a row whose control doesn't belong to a form. */
export function plainField(label: string): FormField {
  return { label, required: false, visible: true, error: '' }
}

/** The label of the row that contains a control. */
export const rowLabel: InjectionKey<ComputedRef<string>> = Symbol('label of the row')

export interface Form<V> {
  /** The values that the controls are bound to. */
  values: V
  fields: ComputedRef<Record<keyof V, FormField>>
  /** Whether the user has changed anything. */
  dirty: ComputedRef<boolean>
  /** Whether the user has changed this field. */
  isTouched: (key: keyof V) => boolean
  /** Checks the visible fields, or only those with these keys. Returns whether all are valid. */
  validate: (...keys: (keyof V)[]) => boolean
  /** Updates the fields that the user has not edited, for example with the values of a loaded record. */
  update: (newValues: Partial<V>) => void
  /** Discards the user's changes and clears the errors. */
  reset: () => void
}

interface FormOptions {
  /** Whether the dialog that contains the form is open. */
  dialog?: Ref<boolean>
  discardQuestion?: () => DiscardQuestion | undefined
}

/**
 * Creates a form. `describe` returns the properties of its fields, which may depend on the current values. Bind the
 * controls to `values`, and pass each of the `fields` to a `FormRow`. A field shows no error until a check fails. From
 * then on, the error is updated while the user types, until a check passes.
 *
 * The input is saved as a draft and restored after the app restarts. Going back asks before it discards the input, unless
 * `discardQuestion` returns undefined.
 *
 * For a form in a dialog, pass the ref that opens the dialog as `dialog`. The draft then opens it again. Once the user has
 * closed it, the values that remain in the form do not count as input.
 */
export function useForm<V extends object>(
  initial: V,
  describe: (values: NoInfer<V>) => FieldSpecs<NoInfer<V>>,
  { dialog = ref(true), discardQuestion }: FormOptions = {},
): Form<V> {
  /** The values that do not count as edited: the initial ones, and those of a loaded record. */
  const originalValues = shallowRef(copyFields(initial))
  const values = reactive(copyFields(initial)) as V
  const keys = Object.keys(initial) as (keyof V)[]
  const specs = computed(() => describe(values))
  /** The fields that have failed a check. Only these show their errors. */
  const failedKeys = ref(new Set<PropertyKey>())

  const isTouched = (key: keyof V) => !isSame(values[key], originalValues.value[key])
  const dirty = computed(() => keys.some(isTouched))

  const draftPart = {
    read: () => (dialog.value ? { start: originalValues.value, values } : undefined),
    isFilled: () => dialog.value && dirty.value,
    discardQuestion,
    restore(saved: { start: V; values: V }) {
      dialog.value = true
      originalValues.value = saved.start
      // The saved copy lacks fields whose value was undefined.
      for (const key of keys) values[key] = saved.values[key]
    },
  }
  useTrackedInput(() => values)
  useDraft(`form ${keys.join()}`, draftPart)

  function getError(key: keyof V): string {
    const { visible = true, rules = [] } = specs.value[key] ?? {}
    if (!visible) return ''
    for (const rule of rules) {
      const error = rule(values[key])
      if (error) return error
    }
    return ''
  }

  function fieldOf(key: keyof V): FormField {
    const { label = '', required = false, visible = true } = specs.value[key] ?? {}
    return {
      label,
      required,
      visible,
      error: failedKeys.value.has(key) ? getError(key) : '',
      check: () => validate(key),
    }
  }

  function validate(...selectedKeys: (keyof V)[]): boolean {
    const checked = selectedKeys.length ? selectedKeys : keys
    const invalid = checked.filter(getError)
    checked.forEach((key) => failedKeys.value.delete(key))
    invalid.forEach((key) => failedKeys.value.add(key))
    if (!selectedKeys.length) void scrollToFirstError()
    return !invalid.length
  }

  return {
    values,
    fields: computed(() => Object.fromEntries(keys.map((key) => [key, fieldOf(key)])) as Record<keyof V, FormField>),
    dirty,
    isTouched,
    validate,
    update(newValues) {
      const untouched = Object.entries(newValues).filter(([key]) => !isTouched(key as keyof V))
      const accepted = Object.fromEntries(untouched) as Partial<V>
      originalValues.value = { ...originalValues.value, ...copyFields(accepted) }
      Object.assign(values, copyFields(accepted))
    },
    reset() {
      Object.assign(values, copyFields(originalValues.value))
      failedKeys.value.clear()
    },
  }
}

/** In a long form, the first error may be out of view. */
async function scrollToFirstError(): Promise<void> {
  await nextTick()
  document.querySelector('.kro-form-row [role=alert]')?.scrollIntoView({ block: 'nearest' })
}

/** Copies each field separately. A copy of the whole object would lack the fields whose value is undefined. */
function copyFields<T extends object>(record: T): T {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, getCopy(value)])) as T
}
