import { expect, it } from 'vitest'
import type { DemoRole } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useDriverauxiliaryStore } from './driverauxiliary'
import { useEquipmentStore } from './equipment'
import { useMaterialdriverStore } from './materialdriver'
import { useMessageStore } from './message'
import { useOrderStore } from './order'
import { usePipeStore } from './pipe'
import { useProjectStore } from './project'
import { usePumpStore } from './pump'
import { useSaleorderStore } from './saleorder'
import { useStatisschedulerStore } from './statisscheduler'
import { useWaybillStore } from './waybill'

const server = useLocalServer()
useTestStore()

type Load = (payload: { id: string; data: never }) => Promise<unknown>
/** The actions that load the first page and the next one, and the current rows. */
type List = [refresh: Load, append: Load, rows: readonly object[] | undefined]

/** Delays the access to the store, because it exists only while a test runs. */
function of<S>(useStore: () => S, list: (store: S) => List): () => List {
  return () => list(useStore())
}

/** Queries for a single row, after skipping this many. Services have different parameters for this. */
const bySkip = (skip: number): object => ({ sort: '-createTime', skip, limit: 1 })
const byNumber = (skip: number) => ({ pageNum: skip, pageSize: 1 })
const byOffset = (offset: number) => ({ offset, limit: 1, source: 'supplier' })
const byTruck = (skip: number) => ({ group: 'car', skip, limit: 1, filter: {} })

it.each<[DemoRole, string, () => List, typeof bySkip?]>([
  ['driver', 'messages', of(useMessageStore, (s) => [s.fetchMsgForRefresh, s.fetchMsgByFilter, s.getMessages])],
  [
    'driver',
    'message history',
    of(useMessageStore, (s) => [s.fetchHistoryForRefresh, s.fetchHistoryByFilter, s.getHistoryMsg]),
  ],
  [
    'driver',
    'subscriptions',
    of(useMessageStore, (s) => [s.fetchSubscripionForRefresh, s.fetchSubscripionByFilter, s.getSubscriptions]),
  ],
  ['scheduler', 'orders', of(useOrderStore, (s) => [s.fetchOrdersForRefresh, s.fetchOrdersForAppend, s.getAllOrder])],
  [
    'customer',
    'orders',
    of(useOrderStore, (s) => [s.fetchOrdersForRefreshForCustomer, s.fetchOrdersForAppendForCustomer, s.getAllOrder]),
  ],
  [
    'sale',
    'orders',
    of(useOrderStore, (s) => [s.fetchOrdersForRefreshForSalesman, s.fetchOrdersForAppendForSalesman, s.getAllOrder]),
  ],
  [
    'scheduler',
    'waybills',
    of(useWaybillStore, (s) => [s.fetchWaybillForRefresh, s.fetchWaybillForAppend, s.getAllWaybill]),
  ],
  [
    'driver',
    'waybills',
    of(useWaybillStore, (s) => [
      s.fetchWaybillsForRefreshForDriver,
      s.fetchWaybillsForAppendForDriver,
      s.getAllWaybill,
    ]),
  ],
  [
    'customer',
    'waybills',
    of(useWaybillStore, (s) => [
      s.fetchWaybillsForRefreshForCustomer,
      s.fetchWaybillsForAppendForCustomer,
      s.getAllWaybill,
    ]),
  ],
  [
    'pump',
    'waybills',
    of(useWaybillStore, (s) => [s.fetchWaybillsForRefreshForPump, s.fetchWaybillsForAppendForPump, s.getAllWaybill]),
  ],
  [
    'driver',
    'auxiliary tasks',
    of(useDriverauxiliaryStore, (s) => [
      s.fetchDriverAuxiliarysForRefresh,
      s.fetchDriverAuxiliarysForAppend,
      s.getAllDriverAuxiliary,
    ]),
  ],
  ['pump', 'tasks', of(usePumpStore, (s) => [s.fetchPumpTasksForRefresh, s.fetchPumpTasksForAppend, s.getAllPumpTask])],
  ['pipe', 'tasks', of(usePipeStore, (s) => [s.fetchPipeTasksForRefresh, s.fetchPipeTasksForAppend, s.getAllPipeTask])],
  [
    'sale',
    'projects',
    of(useProjectStore, (s) => [s.fetchSalesmanProject, s.appendSalesmanProject, s.getSalesmanProjects]),
  ],
  [
    'sale',
    'project search results',
    of(useProjectStore, (s) => [s.fetchProjectForSearch, s.appendProjectForSearch, s.getProjectForSearch]),
  ],
  [
    'senior',
    'trips by truck',
    of(useStatisschedulerStore, (s) => [s.fetchVehiclesForRefresh, s.fetchVehiclesForAppend, s.getAllVehicle]),
    byTruck,
  ],
  [
    'material',
    'material receipts',
    of(useMaterialdriverStore, (s) => [s.fetchMaterialReceipts, s.appendMaterialReceipts, s.getAllMaterialReceipts]),
    byNumber,
  ],
  [
    'equipment',
    'repairs',
    of(useEquipmentStore, (s) => [s.fetchRepairTasksForRefresh, s.fetchRepairTasksForAppend, s.getAllRepairTasks]),
    byNumber,
  ],
  [
    'dwn',
    'sales orders',
    of(useSaleorderStore, (s) => [s.fetchSaleOrderListForRefresh, s.fetchSaleOrderListForAppend, s.getSaleOrderList]),
    byOffset,
  ],
])('for role %s, the list of %s appends pages, and a refresh resets it', async (role, _, list, page = bySkip) => {
  const { id } = await signInAs(role, server)
  const [refresh, append] = list()
  const load = async (fetchPage: Load, skip: number) => {
    await fetchPage({ id, data: page(skip) as never })
    return [...(list()[2] ?? [])]
  }
  const [first] = await load(refresh, 0)
  const both = await load(append, 1)
  expect(both).toEqual([first, expect.anything()])
  expect(both[1]).not.toEqual(first)
  expect(await load(refresh, 0)).toEqual([first])
})
