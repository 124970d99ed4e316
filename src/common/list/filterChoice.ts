import type { FilterOption, FilterOptions } from '@/config/vocabulary/filterOptions'
import type { SavedOption } from '@/store/searchData'
import { dayFromToday } from '@/util/dateUtil'

const ALL = '全部'
const CUSTOM = '自定义'

/** The options of a filter. */
export interface FilterDefinition {
  options: FilterOptions
  /** Values of the options that are selected by default. */
  defaults?: readonly string[]
  /** Allows only one option. */
  single?: boolean
}

/** The choice in an open sheet. Options are kept by name, because two may share a value. */
interface FilterChoice {
  names: readonly string[]
  /** Whether the two days of a custom period are shown. */
  showsDays: boolean
  /** First and last day, as YYYY-MM-DD. */
  days: readonly [string, string]
}

export function openChoice(offer: FilterDefinition, saved: readonly SavedOption[] = []): FilterChoice {
  const names = offer.options.map(({ name }) => name).filter((name) => saved.some((option) => option.name === name))
  const custom = saved.find(({ name }) => name === CUSTOM && names.includes(name))
  const [first, last] = Array.isArray(custom?.value) ? custom.value : []
  return {
    names: names.length ? names : defaultNames(offer),
    showsDays: Boolean(custom),
    days: [first || dayFromToday(-10), last || dayFromToday(10)],
  }
}

/** "全部" and the other options exclude each other; when no option is left, the default ones apply. */
export function toggleOption(offer: FilterDefinition, choice: FilterChoice, name: string): FilterChoice {
  const chosen = !choice.names.includes(name)
  const excluded = (other: string) => other === name || offer.single || name === ALL || other === ALL
  const names = [...choice.names.filter((other) => !excluded(other)), ...(chosen ? [name] : [])]
  return {
    ...choice,
    names: names.length ? names : defaultNames(offer),
    showsDays: chosen && name === CUSTOM,
  }
}

export function resetChoice(offer: FilterDefinition, choice: FilterChoice): FilterChoice {
  return { ...choice, names: defaultNames(offer) }
}

/** Changes the first or last day. If the days are then in the wrong order, the other one is set to the same day. */
export function setDay(choice: FilterChoice, end: 0 | 1, day: string): FilterChoice {
  const [first, last] = choice.days
  return {
    ...choice,
    days: end === 0 ? [day, last < day ? day : last] : [first > day ? day : first, day],
  }
}

/** The chosen options in the order of the sheet, ready to be saved; empty for the default choice. */
export function getChosenOptions(
  { options, defaults = [ALL_VALUE] }: FilterDefinition,
  choice: FilterChoice,
): SavedOption[] {
  const chosen = options.filter(({ name }) => choice.names.includes(name))
  if (chosen.map(({ value }) => value).join() === defaults.join()) return []
  return chosen.map((option) => ({ ...option, value: valueOf(option, choice), isSelected: true }))
}

const ALL_VALUE = 'all'

function valueOf({ name, value }: FilterOption, { days }: FilterChoice): string | string[] {
  if (name === CUSTOM) return [...days]
  return typeof value === 'string' ? value : [...value]
}

function defaultNames({ options, defaults = [ALL_VALUE] }: FilterDefinition): string[] {
  if (!defaults.length) return options.map(({ name }) => name).filter((name) => name === ALL)
  const found = defaults.map((value) => options.find((option) => option.value === value)?.name)
  return found.filter((name) => name !== undefined)
}
