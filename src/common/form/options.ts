/** One entry of a choice: the value that the form carries and the name that the user reads. */
export interface Option<V> {
  value: V
  name: string
}

/** Where a value is its own name, the value alone will do. */
export function asOptions<V extends string | number>(options: readonly (V | Option<V>)[]): Option<V>[] {
  return options.map((option) => (typeof option === 'object' ? option : { value: option, name: String(option) }))
}
