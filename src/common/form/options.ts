/** One entry of a list of choices: the value that the form stores, and the name that the user sees. */
export interface Option<V> {
  value: V
  name: string
  /** Shown in the list, but cannot be chosen now. */
  disabled?: boolean
}

/** The type of an option's value for a field with the type `M`. If `M` is an array, the user can choose several. */
export type Choice<M> = M extends readonly (infer V extends string | number)[] ? V : M & (string | number)

/** Converts plain values to options, with the value as the name. */
export function toOptions<V extends string | number>(options: readonly (V | Option<V>)[]): Option<V>[] {
  return options.map((option) => (typeof option === 'object' ? option : { value: option, name: String(option) }))
}

/** Returns the list with the value added, or removed if it was there. */
export function toggled<V>(chosen: readonly V[], value: V): V[] {
  return chosen.includes(value) ? chosen.filter((other) => other !== value) : [...chosen, value]
}

interface Named {
  id: string
  name?: string
  /** Distinguishes records with the same name. */
  number?: string
}

/** Creates options from records. Adds the number to a name that is missing or not unique. */
export function namedOptions(records: readonly Named[]): Option<string>[] {
  return records.map(({ id, name, number }) => {
    const isUnique = name && records.filter((other) => other.name === name).length === 1
    const shown = name || '未命名'
    return { value: id, name: isUnique || !number ? shown : `${shown} (${number})` }
  })
}

/** Adds a record's saved values to the options, so that the user can keep them even if they are no longer offered. */
export function addSavedOptions(options: Option<string>[], saved: readonly Option<string>[]): Option<string>[] {
  return [...options, ...saved.filter(({ value }) => !options.some((option) => option.value === value))]
}
