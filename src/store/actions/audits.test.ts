import { expect, it } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useAppStore } from '../modules/app'
import { usePurchaseStore } from '../modules/purchase'
import { useWarehouseStore } from '../modules/warehouse'

const server = useLocalServer()
useTestStore()

it('a decision about a receipt updates its row, but not the list of receipts for returned material', async () => {
  await signInAs('material', server)
  const warehouse = useWarehouseStore()
  const stateList = ['wuabs_stay_audit']
  await warehouse.fetchWarehouseUseReceiptsForRefresh({ data: { stateList, pageNum: 0, pageSize: 2 } })
  await warehouse.fetchWarehouseUseReceiptsForAppend({ data: { stateList, pageNum: 1, pageSize: 2 } })
  await warehouse.fetchWarehouseBackReceiptsForRefresh({ data: { stateList } })
  const rows = warehouse.getAllWarehouseUseReceipts
  const [, , row] = rows
  if (!row) throw new Error('nothing to audit')
  expect(rows).toHaveLength(4)
  expect(warehouse.getWarehouseUseReceiptsTotal).toBeGreaterThan(4)

  // The background reload of the receipt is delayed, so the decision itself must update the row.
  const { sid } = row
  server.fail({ path: pathOf('PQE_WARAHOURSE_QUEYR_MATERIAL_USE_DETAILS_URL'), delay: 60_000, times: 1 })
  await warehouse.modifyWarehouseUseReceiptState({ data: { sid, state: 7, auditRemark: '' } })
  expect(row.state).toBe('wuabs_stay_grant')
  await warehouse.fetchWarehouseUseReceiptInfo({ data: { sid } })
  expect(rows.map(({ state }) => state)).toEqual([...stateList, ...stateList, 'wuabs_stay_grant', ...stateList])
  expect(new Set(warehouse.getAllWarehouseBackReceipts.map(({ state }) => state))).toEqual(new Set(stateList))
})

it('a refused request keeps the list and shows the reason', async () => {
  await signInAs('purchase', server)
  const purchase = usePurchaseStore()
  await purchase.fetchPurchaseDemandsForRefresh({ data: { stateList: [], pageNum: 0, pageSize: 10 } })
  const rows = [...purchase.getAllPurchaseDemands]
  expect(rows).toHaveLength(10)

  const queryOfOtherUser = { stateList: [], currentUser: 'user0001' }
  await expect(purchase.fetchPurchaseDemandsForRefresh({ data: queryOfOtherUser })).rejects.toThrow()
  expect(purchase.getAllPurchaseDemands).toEqual(rows)
  expect(useAppStore().snackbar.text).toBe('无权访问当前用户')
})
