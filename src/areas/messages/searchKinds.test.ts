import { expect, test } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import { choicesOf, saveSearch, searchKind, normalizeChoice } from './searchKinds'

useTestStore()

function getRestoredChoices(name: string) {
  const kind = searchKind(name)
  return choicesOf(kind, kind.storage.read())
}

test.each([
  ['order', { state: ['暂停中', '待计划'], pourWay: ['其他'], arrangeTime: '明天' }],
  ['waybill', { state: ['已完成'], sendTime: '昨天' }],
  ['message', { msgType: '车辆', arrangeTime: '全部' }],
  ['pumptask', { state: ['全部'], createTime: '近3天内' }],
  ['driverauxiliary', { state: ['工作中', '新建'], createTime: '全部' }],
])('restores a saved search of the kind %s', (name, choices) => {
  saveSearch(searchKind(name), '一期', choices)
  expect(searchKind(name).storage.read().keyword).toBe('一期')
  expect(getRestoredChoices(name)).toEqual(choices)
})

test('saves states as codes, or as whole options if a list reads them, without changing other searches', () => {
  const order = searchKind('order')
  const listSearches = order.storage.read()
  saveSearch(order, '', { state: ['暂停中', '待计划'], pourWay: ['全部'], arrangeTime: '明天' })
  expect(order.storage.read()).toEqual({
    ...listSearches,
    keyword: '',
    filter: { state: ['pts_suspending', 'pts_arranging'], pourWay: [], arrangeTime: '明天' },
  })
  const pumpTask = searchKind('pumptask')
  saveSearch(pumpTask, '', { state: ['已完成'], createTime: '今天' })
  expect(pumpTask.storage.read().filter).toEqual({
    state: [{ name: '已完成', value: 'ppts_done' }],
    createTime: [{ name: '今天', value: 'today' }],
  })
})

test('ignores saved codes that are no longer available', () =>
  expect(choicesOf(searchKind('order'), { filter: { state: ['pts_gone'] } })).toEqual({
    state: ['全部'],
    pourWay: ['全部'],
    arrangeTime: '全部',
  }))

test.each([
  [['全部', '待审核'], ['待审核']],
  [['待审核', '供应中', '全部'], ['全部']],
  [[], ['全部']],
  ['', '全部'],
])('selecting %j results in %j', (tapped, choice) => expect(normalizeChoice(tapped)).toEqual(choice))
