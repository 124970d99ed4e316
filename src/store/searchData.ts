/** An option chosen in a filter sheet; the value of a custom period is its first and last day. */
export interface SavedOption {
  name: string
  value?: string | string[]
}

/** The last search of a list screen, found again on the way back; each filter holds the chosen options. */
export interface SearchFilterData<F extends string = string> {
  keyword: string
  filter: Record<F, SavedOption[]>
}

export function emptySearch<F extends string>(...filters: F[]): SearchFilterData<F> {
  const choices = Object.fromEntries<SavedOption[]>(filters.map((name) => [name, []]))
  return { keyword: '', filter: choices as Record<F, SavedOption[]> }
}
