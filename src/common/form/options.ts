/** One entry of a choice: the value that the form carries and the name that the user reads. */
export interface Option<V> {
  value: V
  name: string
  /** In the list, but not to be chosen now. */
  disabled?: boolean
}

/** What can be chosen for a value of the form; where that is a list, several can be. */
export type Choice<M> = M extends readonly (infer V extends string | number)[] ? V : M & (string | number)

/** Where a value is its own name, the value alone will do. */
export function asOptions<V extends string | number>(options: readonly (V | Option<V>)[]): Option<V>[] {
  return options.map((option) => (typeof option === 'object' ? option : { value: option, name: String(option) }))
}

/** A tap on one of several: a chosen one leaves the list, another joins it at its end. */
export function toggled<V>(chosen: readonly V[], value: V): V[] {
  return chosen.includes(value) ? chosen.filter((other) => other !== value) : [...chosen, value]
}

interface Named {
  id: string
  name: string
  /** What people tell it from others of that name by. */
  number?: string
}

/** Records by name; the number stands beside the names that several have. */
export function namedOptions(records: readonly Named[]): Option<string>[] {
  return records.map(({ id, name, number }) => {
    const isAlone = records.filter((other) => other.name === name).length === 1
    return { value: id, name: isAlone || !number ? name : `${name} (${number})` }
  })
}

/** What a record came with can stay, even where it would not be offered any more. */
export function withSaved(offered: Option<string>[], saved: readonly Option<string>[]): Option<string>[] {
  return [...offered, ...saved.filter(({ value }) => !offered.some((option) => option.value === value))]
}
