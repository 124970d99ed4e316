import { shallowRef } from 'vue'
import { FILTER_PERIODS_PAST } from '@/config/vocabulary/filterOptions'
import { emptySearch, type SavedOption, type SearchFilterData } from '@/store/searchData'
import { convertFilterDate } from '@/util/filterSpans'

/**
 * Reads and writes the keyword and the filters of a list. If they are in a store, they remain for the next visit. The
 * data must be reactive, because the list refreshes when it changes.
 */
export interface SearchAccess<F extends string> {
  get: () => SearchFilterData<F>
  set: (search: SearchFilterData<F>) => void
}

type FieldsOf<S> = S extends { filter: infer Filter } ? Extract<keyof Filter, string> : never

/** Returns access to one of the searches in a store that has several, such as one for each role group. */
export function getStoredSearch<S extends object, K extends keyof S>(
  all: () => S,
  setAll: (searches: S) => void,
  key: K,
): SearchAccess<FieldsOf<S[K]>> {
  return {
    get: () => all()[key] as SearchFilterData<FieldsOf<S[K]>>,
    set: (search) => setAll({ ...all(), [key]: search }),
  }
}

/** Creates a search that is cleared when the user leaves the screen. */
export function createLocalSearch<F extends string = never>(...fields: F[]): SearchAccess<F> {
  const search = shallowRef(emptySearch(...fields))
  return { get: () => search.value, set: (value) => void (search.value = value) }
}

/** Returns the values of the chosen options, or the defaults if none is chosen. */
export function codesOf(choice: readonly SavedOption[] = [], defaults: readonly string[] = []): string[] {
  return choice.length ? choice.flatMap(({ value = [] }) => value) : [...defaults]
}

/**
 * Whether a record has one of the states that a query asks for. The user may have changed the state since the record was
 * loaded.
 */
export function hasQueriedState(
  { state }: { state?: unknown },
  { filter, stateList }: { filter?: { state?: unknown }; stateList?: unknown } = {},
): boolean {
  const states = [filter?.state ?? stateList ?? []].flat()
  return !state || !states.length || states.includes(state)
}

/** Returns the query condition for a time field in the chosen period; empty if none is chosen. */
export function periodCondition<N extends string>(
  name: N,
  [period]: readonly SavedOption[] = [],
): Partial<Record<`${N}@BETWEEN`, [string, string]>> {
  const span = convertFilterDate(period)
  return (span.length ? { [`${name}@BETWEEN`]: span } : {}) as Partial<Record<`${N}@BETWEEN`, [string, string]>>
}

/** A filter by the day on which records were created. */
export const creationTimeFilter = {
  field: 'createTime',
  title: '时间选择',
  heading: '选择创建时间',
  options: FILTER_PERIODS_PAST,
  single: true,
} as const
