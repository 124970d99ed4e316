/** One entry of a choice: the value that the form carries and the name that the user reads. */
export interface Option<V> {
  value: V
  name: string
  /** Shown in the list, but cannot be chosen now. */
  disabled?: boolean
}

/** The type of a single choice; if the form's value is a list, several can be chosen. */
export type Choice<M> = M extends readonly (infer V extends string | number)[] ? V : M & (string | number)

/** Options may be given as plain values, which are then their own names. */
export function toOptions<V extends string | number>(options: readonly (V | Option<V>)[]): Option<V>[] {
  return options.map((option) => (typeof option === 'object' ? option : { value: option, name: String(option) }))
}

/** Adds a value to a list of choices, or removes it if it is there. */
export function toggled<V>(chosen: readonly V[], value: V): V[] {
  return chosen.includes(value) ? chosen.filter((other) => other !== value) : [...chosen, value]
}

interface Named {
  id: string
  name?: string
  /** What people tell records of the same name apart by. */
  number?: string
}

/** Options by name; the number follows a name that is missing or occurs more than once. */
export function namedOptions(records: readonly Named[]): Option<string>[] {
  return records.map(({ id, name, number }) => {
    const isEnough = name && records.filter((other) => other.name === name).length === 1
    const shown = name || '未命名'
    return { value: id, name: isEnough || !number ? shown : `${shown} (${number})` }
  })
}

/** Adds a record's saved values to the options, so that they can stay even if they are no longer offered. */
export function addSavedOptions(offered: Option<string>[], saved: readonly Option<string>[]): Option<string>[] {
  return [...offered, ...saved.filter(({ value }) => !offered.some((option) => option.value === value))]
}
