import { mount } from '@vue/test-utils'
import { effectScope, reactive, type EffectScope } from 'vue'
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { navigation } from '@/app/navigation'
import type { RouteName } from '@/config/routeNames'
import { RequestError } from '@/store/requests/requestError'
import { trackChange } from '@/store/requests/inFlight'
import { useAppStore } from '@/store/modules/app'
import { useWaybillStore } from '@/store/modules/waybill'
import type { ApiActionPayload } from '@/store/types'
import { signInAs, useTestStore } from '@/testing/testStore'
import { createLocalSearch } from './listSearch'
import { usePagedList, type PagedSource } from './usePagedList'
import { LoadState } from '../page/loadState'

const server = useLocalServer()
useTestStore()

interface Row {
  name: string
}
type Query = Record<string, unknown>
type Source = PagedSource<Row, Query, 'state'>

/** A simulated store, and the requests for its rows, to which the test responds. */
const store = reactive({ rows: [] as Row[], total: null as number | null })
let requests: { data: Query; respond: (count: number) => Promise<void>; fail: (error?: Error) => Promise<void> }[]
let scopes: EffectScope[]

beforeEach(() => {
  Object.assign(store, { rows: [], total: null })
  requests = []
  scopes = []
})
afterEach(() => scopes.forEach((scope) => scope.stop()))

function createRequest(appends: boolean) {
  return ({ data = {}, signal }: ApiActionPayload<Query>) =>
    new Promise<void>((resolve, reject) => {
      signal?.addEventListener('abort', reject)
      const respond = async (count: number) => {
        if (!signal?.aborted) {
          const rows = Array.from({ length: count }, (_, index) => ({ name: `${String(data.keyword)} ${index}` }))
          store.rows = appends ? [...store.rows, ...rows] : rows
          store.total = 25
        }
        resolve()
        await flush()
      }
      const fail = (error = new Error('refused')) => (reject(error), flush())
      requests.push({ data, respond, fail })
    })
}

function useRows(source: Partial<Source> = {}) {
  return usePagedList<Row, Query, 'state'>({
    refresh: createRequest(false),
    append: createRequest(true),
    rows: () => store.rows,
    total: () => store.total,
    query: ({ keyword, filter }) => ({ keyword, state: filter.state.map(({ name }) => name) }),
    search: createLocalSearch('state'),
    ...source,
  })
}

/** Opens a list screen. */
function open(source: Partial<Source> = {}, route: RouteName = 'waybilllist') {
  navigation.currentRoute = () => route
  const scope = effectScope()
  scopes.push(scope)
  const list = scope.run(() => useRows(source))
  if (!list) throw new Error('no list')
  return { list, leave: () => scope.stop() }
}

const flush = () => vi.waitFor(() => Promise.resolve())
const names = (rows: readonly Row[]) => rows.map(({ name }) => name)

describe('pages', () => {
  it.each([
    ['skip', { skip: 0, limit: 10 }, { skip: 10, limit: 10 }],
    ['offset', { offset: 0, limit: 10 }, { offset: 10, limit: 10 }],
    ['pageNum', { pageNum: 0, pageSize: 10 }, { pageNum: 1, pageSize: 10 }],
  ] as const)('are requested one at a time, by %s', async (paging, first, next) => {
    const { list } = open({ paging })
    await flush()
    list.loadMore()
    // The server returns only nine of ten rows.
    await requests[0]?.respond(9)
    list.loadMore()
    list.loadMore()
    expect(requests.map(({ data }) => data)).toMatchObject([first, next])
    expect(list.hasMore).toBe(true)

    // With these rows, the list reaches its total of 25.
    await requests[1]?.respond(16)
    expect(list.rows).toHaveLength(25)
    expect(list.hasMore).toBe(false)
  })

  it('continue until one is not full if the total is unknown', async () => {
    const { list } = open({ total: undefined })
    await flush()
    await requests[0]?.respond(10)
    expect(list.hasMore).toBe(true)
    list.loadMore()
    await requests[1]?.respond(10)
    expect(list.hasMore).toBe(true)
    list.loadMore()
    await requests[2]?.respond(0)
    expect(list.hasMore).toBe(false)
    void list.refresh()
    await requests[3]?.respond(3)
    expect(list.hasMore).toBe(false)
  })

  it('are reloaded completely if some of their rows are hidden', async () => {
    const { list } = open({ rows: () => store.rows.slice(0, 5), loaded: () => store.rows.length })
    await flush()
    await requests[0]?.respond(10)
    list.loadMore()
    await requests[1]?.respond(10)
    void list.reloadRows()
    expect(requests[2]?.data).toMatchObject({ skip: 0, limit: 30 })
  })

  it('are never added to the rows of an earlier search: after a failed refresh, scrolling to the end refreshes the list', async () => {
    const { list } = open()
    await flush()
    await requests[0]?.respond(10)
    list.setFilter('state', [{ name: '运送中' }])
    await flush()
    await requests[1]?.fail()
    expect([list.state, list.outdated, list.rows.length]).toEqual([LoadState.failed, true, 10])

    list.loadMore()
    expect(requests[2]?.data).toMatchObject({ state: ['运送中'], skip: 0 })
  })
})

it('when the device is back online, requests only the page that had no response', async () => {
  const lists: ReturnType<typeof useRows>[] = []
  const screen = mount({ setup: () => void lists.push(useRows()), render: () => null })
  onTestFinished(() => screen.unmount())
  const loseResponse = () => requests.pop()?.fail(new RequestError('Network Error', 'row:'))
  const reconnect = async () => {
    window.dispatchEvent(new Event('online'))
    await new Promise((resolve) => setTimeout(resolve, 50))
    return requests.map(({ data }) => data.skip)
  }
  await flush()
  await loseResponse()
  expect(await reconnect()).toEqual([0])
  await requests.pop()?.respond(10)
  lists[0]?.loadMore()
  await loseResponse()
  expect(await reconnect()).toEqual([10])
  await requests.pop()?.fail()
  expect(await reconnect()).toEqual([])
  expect(lists).toMatchObject([{ rows: { length: 10 }, refreshes: 1 }])
})

it('loads the first page only once if the screen refreshes the list during `prepare`', async () => {
  let prepared: () => void = () => undefined
  const { list } = open({ prepare: () => new Promise<void>((resolve) => (prepared = resolve)) })
  void list.refresh()
  prepared()
  await flush()
  expect(requests).toHaveLength(1)
})

describe('searching', () => {
  it('sends a request when the user stops typing, and shows only rows for the latest keyword', async () => {
    vi.useFakeTimers()
    onTestFinished(() => void vi.useRealTimers())
    const { list } = open()
    await vi.advanceTimersByTimeAsync(0)
    list.setKeyword('1')
    await vi.advanceTimersByTimeAsync(1000)
    list.setKeyword('12')
    list.setKeyword('123')
    void requests[1]?.respond(10)
    list.loadMore()
    await vi.advanceTimersByTimeAsync(1000)

    expect(requests.map(({ data }) => data.keyword)).toEqual(['', '1', '123'])
    expect(list.rows).toEqual([])
    void requests[2]?.respond(1)
    await vi.advanceTimersByTimeAsync(0)
    expect(names(list.rows)).toEqual(['123 0'])
  })

  it('starts again from the first page if an action from another screen has changed the search', async () => {
    const search = createLocalSearch('state')
    search.set({ keyword: '屋面', filter: { state: [] } })
    let finish: () => void = () => undefined
    const change = new Promise<void>((resolve) => (finish = resolve))
    trackChange(change)
    const { list } = open({ search })
    await flush()
    await requests[0]?.respond(10)
    finish()
    await change
    search.set({ keyword: '', filter: { state: [] } })
    await vi.waitFor(() => expect(requests.at(-1)?.data).toMatchObject({ keyword: '', skip: 0, limit: 10 }))
    await requests.at(-1)?.respond(10)
    expect([names(list.rows)[0], list.refreshes]).toEqual([' 0', 2])
  })

  it('cancels an earlier request in the store too, without an error message', async () => {
    await signInAs('scheduler', server)
    server.fail({ path: '/bills/api/v1/prd-task-detail', message: 'late', delay: 30, times: 1 })
    const waybills = useWaybillStore()
    const { list } = open({
      refresh: waybills.fetchWaybillForRefresh,
      rows: () => waybills.getAllWaybill.map(({ taskDetailNo }) => ({ name: taskDetailNo ?? '' })),
      query: () => ({}),
    })
    await flush()
    expect(await list.refresh()).toBe(true)
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(list.state).toBe(LoadState.finished)
    expect(useAppStore().snackbar.visible).toBe(false)
  })
})

describe('coming back', () => {
  /** Opens a list, loads two pages and opens a row from there. */
  async function openRow(source: Partial<Source> = {}) {
    const { list, leave } = open(source)
    await flush()
    await requests[0]?.respond(10)
    list.loadMore()
    await requests[1]?.respond(5)
    history.replaceState({ listScrollTop: 640 }, '')
    leave()
    requests = []
  }

  it('shows the same rows at the same scroll position, but only once', async () => {
    await openRow()
    const { list, leave } = open()
    await flush()
    expect(requests).toEqual([])
    expect([list.rows.length, list.savedScrollTop, list.state]).toEqual([15, 640, LoadState.finished])

    leave()
    expect(open().list.rows).toEqual([])
    await flush()
    expect(requests).toHaveLength(1)
  })

  it('reloads the same rows if `onReturn` is "refetch"', async () => {
    await openRow()
    const { list } = open({ onReturn: 'refetch' })
    await requests[0]?.fail()
    expect([list.rows.length, list.refreshes, list.state]).toEqual([15, 0, LoadState.failed])
    // At the end of the old rows, the list reloads them and keeps the scroll position.
    list.loadMore()
    await requests[1]?.respond(20)
    expect(requests.map(({ data }) => data)).toMatchObject([
      { skip: 0, limit: 30 },
      { skip: 0, limit: 30 },
    ])
    expect([list.rows.length, list.refreshes]).toEqual([20, 0])
  })

  const noResponse = () => Promise.reject(new RequestError('Network Error', 'row:'))
  it.each([
    ['', () => Promise.resolve()],
    [' without a response', noResponse],
  ])('reloads the rows before the next page after a change%s, because it may have removed some', async (_, change) => {
    await openRow()
    trackChange(change())
    await flush()
    const { list } = open()
    list.loadMore()
    expect(requests.map(({ data }) => data)).toMatchObject([{ skip: 0, limit: 30 }])
    await requests[0]?.respond(20)
    list.loadMore()
    expect(requests[1]?.data).toMatchObject({ skip: 20, limit: 10 })
  })

  it.each([
    ['has finished', () => undefined],
    ['got no response', noResponse],
  ])('reloads the same rows once when a change that was still running %s', async (_, end) => {
    await openRow()
    let finish: () => void = () => undefined
    trackChange(new Promise<void>((resolve) => (finish = resolve)).then(end))
    const { list } = open()
    await flush()
    expect(requests).toEqual([])
    finish()
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(requests.map(({ data }) => data)).toMatchObject([{ skip: 0, limit: 30 }])
    expect(list.rows).toHaveLength(15)
  })

  it.each<[string, () => ReturnType<typeof open>]>([
    ['to another list', () => open({}, 'orderlist')],
    ['to another query', () => open({ query: () => ({ contractID: 'other' }) })],
    ['after another screen has filled the store', () => ((store.rows = [{ name: 'of another' }]), open())],
  ])('%s starts from the first page', async (_, openNext) => {
    await openRow()
    const { list } = openNext()
    await flush()
    expect(list.rows).toEqual([])
    expect(requests).toHaveLength(1)
  })
})

it('reloads the rows that the user has scrolled to and a spare page, and not more each time', async () => {
  const { list } = open()
  await flush()
  await requests[0]?.respond(10)
  const reload = async () => {
    void list.reloadRows()
    await requests.at(-1)?.respond(Number(requests.at(-1)?.data.limit))
  }
  await reload()
  await reload()
  list.loadMore()
  await requests.at(-1)?.respond(5)
  await reload()
  expect(requests.map(({ data }) => data.limit)).toEqual([10, 20, 20, 10, 40])
})

it('removes a row as soon as its state no longer matches the filter, and ignores taps at that moment', async () => {
  const setRows = async () => void (store.rows = ['A', 'B'].map((name) => ({ name, state: 'signing' })))
  const source = { refresh: setRows, query: () => ({ filter: { state: ['signing'] } }) }
  const { list } = open(source)
  await flush()
  expect(names(list.rows)).toEqual(['A', 'B'])
  document.documentElement.classList.remove('blocks-taps')
  Object.assign(store.rows[0] ?? {}, { state: 'arranging' })
  expect(names(list.rows)).toEqual(['B'])
  expect(document.documentElement.classList).toContain('blocks-taps')
})

it('ignores taps for a moment if a reload has moved rows, also if their number is the same', async () => {
  let names = ['A', 'B']
  const { list } = open({ refresh: async () => void (store.rows = names.map((name) => ({ name }))) })
  await flush()
  const isBlocking = async (newNames: string[]) => {
    names = newNames
    document.documentElement.classList.remove('blocks-taps')
    await list.reloadRows()
    return document.documentElement.classList.contains('blocks-taps')
  }
  expect([await isBlocking(['A', 'B', 'C']), await isBlocking(['D', 'A', 'B'])]).toEqual([false, true])
  // Fewer rows at the end move nothing.
  expect(await isBlocking(['D', 'A'])).toBe(false)
})

it('ignores a response that arrives after the user has left the screen', async () => {
  let respond: () => void = () => undefined
  const response = new Promise<void>((resolve) => (respond = resolve))
  const { list, leave } = open({ refresh: () => response })
  await flush()
  leave()
  respond()
  await flush()
  expect([list.state, list.refreshes]).toEqual([LoadState.loading, 0])
})
