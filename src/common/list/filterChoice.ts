import type { FilterOption, FilterOptions } from '@/config/vocabulary/filterOptions'
import type { SavedOption } from '@/store/searchData'
import { dayFromToday } from '@/util/dateUtil'

const ALL = '全部'
const CUSTOM = '自定义'

/** The options of a filter. */
export interface FilterDefinition {
  options: FilterOptions
  /** Values of the options that are selected by default. If omitted or empty, this is "全部". */
  defaults?: readonly string[]
  /** Allows only one option. */
  single?: boolean
}

/** The choice in an open sheet. It contains the names of the options, because two may share a value. */
interface FilterChoice {
  names: readonly string[]
  /** Whether the two days of a custom period are shown. */
  showsDays: boolean
  /** First and last day, as YYYY-MM-DD. */
  days: readonly [string, string]
}

/** Returns the choice with which a sheet opens: the saved one, or the default one. */
export function getInitialChoice(filter: FilterDefinition, saved: readonly SavedOption[] = []): FilterChoice {
  const names = filter.options.map(({ name }) => name).filter((name) => saved.some((option) => option.name === name))
  const custom = saved.find(({ name }) => name === CUSTOM && names.includes(name))
  const [first, last] = Array.isArray(custom?.value) ? custom.value : []
  return {
    names: names.length ? names : defaultNames(filter),
    showsDays: Boolean(custom),
    days: [first || dayFromToday(-10), last || dayFromToday(10)],
  }
}

/** Selects or deselects an option. "全部" excludes the others. If no option remains, the default ones are selected. */
export function toggleOption(filter: FilterDefinition, choice: FilterChoice, name: string): FilterChoice {
  const isSelected = !choice.names.includes(name)
  const isExcluded = (other: string) => other === name || filter.single || name === ALL || other === ALL
  const names = [...choice.names.filter((other) => !isExcluded(other)), ...(isSelected ? [name] : [])]
  return {
    ...choice,
    names: names.length ? names : defaultNames(filter),
    showsDays: isSelected && name === CUSTOM,
  }
}

export function resetChoice(filter: FilterDefinition, choice: FilterChoice): FilterChoice {
  return { ...choice, names: defaultNames(filter) }
}

/** Changes the first (0) or last (1) day. If they are then in the wrong order, the other one is set to the same day. */
export function setDay(choice: FilterChoice, end: 0 | 1, day: string): FilterChoice {
  const [first, last] = choice.days
  return {
    ...choice,
    days: end === 0 ? [day, last < day ? day : last] : [first > day ? day : first, day],
  }
}

/** Returns the chosen options for saving, in the order of the sheet. Empty if their values equal `defaults`. */
export function getChosenOptions(
  { options, defaults = [ALL_VALUE] }: FilterDefinition,
  choice: FilterChoice,
): SavedOption[] {
  const chosen = options.filter(({ name }) => choice.names.includes(name))
  if (chosen.map(({ value }) => value).join() === defaults.join()) return []
  return chosen.map((option) => ({ ...option, value: valueOf(option, choice), isSelected: true }))
}

const ALL_VALUE = 'all'

/**
 * Returns the saved options for display. If they are all options of a filter that hides some records by default, the
 * result is "全部".
 */
export function summarizeChoice(
  { options }: FilterDefinition,
  saved: readonly SavedOption[] = [],
): readonly SavedOption[] {
  return saved.length === options.length ? [{ name: ALL }] : saved
}

/** Names what limits a list: the keyword and the selected options. Empty if nothing does. */
export function describeSearch(keyword: string, choices: readonly (readonly SavedOption[])[]): string {
  const names = choices
    .flat()
    .map(({ name, value }) => (name === CUSTOM && Array.isArray(value) ? value.join(' ~ ') : name))
  return [keyword, ...names].filter((name) => name && name !== ALL).join(', ')
}

function valueOf({ name, value }: FilterOption, { days }: FilterChoice): string | string[] {
  if (name === CUSTOM) return [...days]
  return typeof value === 'string' ? value : [...value]
}

function defaultNames({ options, defaults = [ALL_VALUE] }: FilterDefinition): string[] {
  if (!defaults.length) return options.map(({ name }) => name).filter((name) => name === ALL)
  const names = defaults.map((value) => options.find((option) => option.value === value)?.name)
  return names.filter((name) => name !== undefined)
}
