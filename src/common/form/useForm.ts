import { computed, nextTick, reactive, ref, shallowRef, type ComputedRef, type InjectionKey } from 'vue'
import { useSavepoint } from '@/app/useSavepoint'
import { getCopy } from '@/util/values'
import type { Rule } from './rules'

/** What a field is while the form holds its present values. */
export interface FieldSpec<V> {
  label?: string
  /** Marks it with a star; what makes it complete is said by its rules. */
  required?: boolean
  /** A field that is not on the screen is not checked. */
  visible?: boolean
  /** The first rule that fails gives the text below the field. */
  rules?: readonly Rule<V>[]
}

export type FieldSpecs<V> = { [K in keyof V]?: FieldSpec<V[K]> }

/** A field as its row shows it. */
export interface FormField {
  label: string
  required: boolean
  visible: boolean
  error: string
  /** For when the user leaves it. */
  check?: () => unknown
}

/** The row of a control that belongs to no form. */
export function plainField(label: string): FormField {
  return { label, required: false, visible: true, error: '' }
}

/** What the row is called that a control stands in. */
export const rowLabel: InjectionKey<() => string> = Symbol('label of the row')

export interface Form<V> {
  /** Bound to the controls. */
  values: V
  fields: ComputedRef<Record<keyof V, FormField>>
  /** Whether the user has changed anything. */
  dirty: ComputedRef<boolean>
  /** Whether the user has changed this field. */
  isTouched: (key: keyof V) => boolean
  /** Checks the fields on the screen, or those named. */
  validate: (...keys: (keyof V)[]) => boolean
  /** News, such as a record that has arrived, fill only what the user has not touched. */
  update: (news: Partial<V>) => void
  /** Back to the start, whatever was typed. */
  reset: () => void
}

/**
 * A form is its values and what its fields are for these values. A field keeps quiet until a check finds it
 * wrong; from then on it says what is wrong as the user types, until a later check passes it.
 */
export function useForm<V extends object>(
  initial: V,
  describe: (values: NoInfer<V>) => FieldSpecs<NoInfer<V>>,
): Form<V> {
  const start = shallowRef(copyOf(initial))
  const values = reactive(copyOf(initial)) as V
  const keys = Object.keys(initial) as (keyof V)[]
  const specs = computed(() => describe(values))
  const failed = ref(new Set<PropertyKey>())

  const isTouched = (key: keyof V) => JSON.stringify(values[key]) !== JSON.stringify(start.value[key])
  const dirty = computed(() => keys.some(isTouched))

  useSavepoint<{ start: V; values: V }>(`form ${keys.join()}`, {
    read: () => (dirty.value ? { start: start.value, values } : undefined),
    restore(kept) {
      start.value = kept.start
      Object.assign(values, kept.values)
    },
  })

  function faultOf(key: keyof V): string {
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
    return { label, required, visible, error: failed.value.has(key) ? faultOf(key) : '', check: () => validate(key) }
  }

  function validate(...named: (keyof V)[]): boolean {
    const checked = named.length ? named : keys
    const wrong = checked.filter(faultOf)
    checked.forEach((key) => failed.value.delete(key))
    wrong.forEach((key) => failed.value.add(key))
    if (!named.length) void showFirstFault()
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
      start.value = { ...start.value, ...copyOf(taken) }
      Object.assign(values, copyOf(taken))
    },
    reset() {
      Object.assign(values, copyOf(start.value))
      failed.value.clear()
    },
  }
}

/** A long form may hide from the user what he has to mend. */
async function showFirstFault(): Promise<void> {
  await nextTick()
  document.querySelector('.kro-form-row .error')?.scrollIntoView({ block: 'nearest' })
}

/** Field by field, so that one which holds nothing is copied too. */
function copyOf<T extends object>(record: T): T {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, getCopy(value)])) as T
}
