/** An option that the user has selected in a filter sheet. The value of a custom period is its first and last day. */
export interface SavedOption {
  name: string
  value?: string | string[]
}

/** The last search on a list screen, restored when the user comes back. Each filter holds the selected options. */
export interface SearchFilterData<F extends string = string> {
  keyword: string
  filter: Record<F, SavedOption[]>
}

export function emptySearch<F extends string>(...filters: F[]): SearchFilterData<F> {
  const choices = Object.fromEntries<SavedOption[]>(filters.map((name) => [name, []]))
  return { keyword: '', filter: choices as Record<F, SavedOption[]> }
}
