import { computed, nextTick, reactive, ref, shallowRef, type ComputedRef, type InjectionKey } from 'vue'
import { useDraft } from '@/app/useDraft'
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
  /** Called when the user leaves the field. */
  check?: () => unknown
}

/** Returns a row for a control that doesn't belong to a form. */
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
  /** Checks the visible fields, or only the named ones. */
  validate: (...keys: (keyof V)[]) => boolean
  /** Updates the fields that the user has not edited, for example with the values of a loaded record. */
  update: (news: Partial<V>) => void
  /** Restores the initial values and clears the errors. */
  reset: () => void
}

/**
 * Creates a form from initial values and a description of its fields, which may depend on the current values. A field
 * shows no error until a check fails. From then on, the error updates while the user types, until a check passes.
 *
 * The input is saved as a draft that is restored after the app restarts. Set `ofDialog` for a form in a dialog: it has
 * no draft, because the record that the dialog is about would not be restored.
 */
export function useForm<V extends object>(
  initial: V,
  describe: (values: NoInfer<V>) => FieldSpecs<NoInfer<V>>,
  { ofDialog = false } = {},
): Form<V> {
  const start = shallowRef(copyFields(initial))
  const values = reactive(copyFields(initial)) as V
  const keys = Object.keys(initial) as (keyof V)[]
  const specs = computed(() => describe(values))
  const failed = ref(new Set<PropertyKey>())

  const isTouched = (key: keyof V) => !isSame(values[key], start.value[key])
  const dirty = computed(() => keys.some(isTouched))

  const savepoint = {
    read: () => ({ start: start.value, values }),
    isFilled: () => dirty.value,
    restore(kept: { start: V; values: V }) {
      start.value = kept.start
      // Empty values are missing in the saved copy.
      for (const key of keys) values[key] = kept.values[key]
    },
  }
  useTrackedInput(() => values)
  if (!ofDialog) useDraft(`form ${keys.join()}`, savepoint)

  function getError(key: keyof V): string {
    const { visible = true, rules = [] } = specs.value[key] ?? {}
    if (!visible) return ''
    for (const rule of rules) {
      const fault = rule(values[key])
      if (fault) return fault
    }
    return ''
  }

  function fieldOf(key: keyof V): FormField {
    const { label = '', required = false, visible = true } = specs.value[key] ?? {}
    return { label, required, visible, error: failed.value.has(key) ? getError(key) : '', check: () => validate(key) }
  }

  function validate(...named: (keyof V)[]): boolean {
    const checked = named.length ? named : keys
    const wrong = checked.filter(getError)
    checked.forEach((key) => failed.value.delete(key))
    wrong.forEach((key) => failed.value.add(key))
    if (!named.length) void scrollToFirstError()
    return !wrong.length
  }

  return {
    values,
    fields: computed(() => Object.fromEntries(keys.map((key) => [key, fieldOf(key)])) as Record<keyof V, FormField>),
    dirty,
    isTouched,
    validate,
    update(news) {
      const fresh = Object.entries(news).filter(([key]) => !isTouched(key as keyof V))
      const taken = Object.fromEntries(fresh) as Partial<V>
      start.value = { ...start.value, ...copyFields(taken) }
      Object.assign(values, copyFields(taken))
    },
    reset() {
      Object.assign(values, copyFields(start.value))
      failed.value.clear()
    },
  }
}

/** In a long form, the first error may be out of view. */
async function scrollToFirstError(): Promise<void> {
  await nextTick()
  document.querySelector('.kro-form-row .error')?.scrollIntoView({ block: 'nearest' })
}

/** Copies field by field, so that fields without a value are kept. */
function copyFields<T extends object>(record: T): T {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, getCopy(value)])) as T
}
