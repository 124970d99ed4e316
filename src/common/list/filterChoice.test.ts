import { beforeEach, describe, expect, it, vi } from 'vitest'
import {
  FILTER_ORDER_STATES_ALL,
  FILTER_PERIODS_PAST,
  FILTER_PROPORTION_STATES,
  FILTER_WAYBILL_STATES,
} from '@/config/vocabulary/filterOptions'
import {
  describeSearch,
  getChosenOptions,
  getInitialChoice,
  resetChoice,
  setDay,
  summarizeChoice,
  toggleOption,
  type FilterDefinition,
} from './filterChoice'

const states: FilterDefinition = { options: FILTER_WAYBILL_STATES }
const periods: FilterDefinition = { options: FILTER_PERIODS_PAST, single: true }
/** All states except the last one, "已取消", are selected by default. */
const orders: FilterDefinition = {
  options: FILTER_ORDER_STATES_ALL,
  defaults: FILTER_ORDER_STATES_ALL.slice(0, 7).map(({ value }) => String(value)),
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-15T10:00:00+08:00') })
  return () => vi.useRealTimers()
})

/** Opens a sheet, taps the options one after the other and confirms. */
function choose(filter: FilterDefinition, ...taps: string[]) {
  const choice = taps.reduce((choice, name) => toggleOption(filter, choice, name), getInitialChoice(filter))
  return getChosenOptions(filter, choice).map(({ name }) => name)
}

it.each<[string, FilterDefinition, string[], string[]]>([
  ['the default option counts as no choice', states, ['全部'], []],
  ['several options are saved in the order of the sheet', states, ['回程中', '运送中'], ['运送中', '回程中']],
  ['"全部" excludes the other options', states, ['回程中', '运送中', '全部'], []],
  ['deselecting the last option selects the default', states, ['回程中', '回程中'], []],
  ['the next option replaces the first if only one is allowed', periods, ['今天', '昨天'], ['昨天']],
  ['deselecting the option selects the default if only one is allowed', periods, ['今天', '今天'], []],
  ['the default states of a list count as no choice', orders, [], []],
  [
    'another option can be added to the default ones',
    orders,
    ['已取消'],
    FILTER_ORDER_STATES_ALL.map(({ name }) => name),
  ],
  [
    'options that share a value remain separate',
    { options: FILTER_PROPORTION_STATES },
    ['停用中', '已启用'],
    ['已启用', '停用中'],
  ],
])('in a filter, %s', (_, filter, taps, chosen) => {
  expect(choose(filter, ...taps)).toEqual(chosen)
})

it('names only what limits a list, with the days of a custom period', () => {
  const custom = { name: '自定义', value: ['2026-03-05', '2026-03-25'] }
  const allStates = summarizeChoice(
    orders,
    FILTER_ORDER_STATES_ALL.map(({ name }) => ({ name })),
  )
  expect(allStates).toEqual([{ name: '全部' }])
  expect(describeSearch('', [allStates, summarizeChoice(periods)])).toBe('')
  const states = summarizeChoice(orders, [{ name: '待审核' }, { name: '供应中' }])
  expect(describeSearch('A1', [states, [custom]])).toBe('A1, 待审核, 供应中, 2026-03-05 ~ 2026-03-25')
})

describe('a custom period', () => {
  const open = () => toggleOption(periods, getInitialChoice(periods), '自定义')

  it('starts with days around today, keeps them in order, and is restored from the saved choice', () => {
    const custom = open()
    expect(custom).toMatchObject({ showsDays: true, days: ['2026-03-05', '2026-03-25'] })

    const moved = setDay(custom, 0, '2026-04-01')
    expect(moved.days).toEqual(['2026-04-01', '2026-04-01'])
    expect(setDay(moved, 1, '2026-03-01').days).toEqual(['2026-03-01', '2026-03-01'])

    const saved = getChosenOptions(periods, moved)
    expect(saved).toEqual([{ name: '自定义', value: ['2026-04-01', '2026-04-01'], isSelected: true }])
    expect(getInitialChoice(periods, saved)).toEqual(moved)
  })

  it('is deselected by a reset, which keeps the days visible, and by the choice of another period', () => {
    expect(resetChoice(periods, open())).toMatchObject({ names: ['全部'], showsDays: true })
    expect(toggleOption(periods, open(), '今天')).toMatchObject({ names: ['今天'], showsDays: false })
  })
})
