import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useAppStore } from './app'
import { useDriverauxiliaryStore } from './driverauxiliary'

const server = useLocalServer()
useTestStore()

it('starts and finishes a task, updates it in the list, and rejects actions that its state forbids', async () => {
  const { id: driverID } = await signInAs('driver', server)
  const store = useDriverauxiliaryStore()
  const page = (skip: number) => ({ data: { sort: '-createTime', skip, limit: 1, filter: { driverID } } })
  await store.fetchDriverAuxiliarysForRefresh(page(0))
  await store.fetchDriverAuxiliarysForAppend(page(1))
  const [other, row] = store.getAllDriverAuxiliary
  expect(store.getDriverAuxiliaryTotal).toBe(2)

  const id = row?.auxiliaryID
  Object.assign(server.world.auxiliaryBills.find(id) ?? {}, { state: 'pas_new' })
  await expect(store.finishAuxiliarybill({ id })).rejects.toThrow()
  expect(useAppStore().getSnackBar.text).toBe('状态已变更，请查看最新状态')
  await store.startAuxiliarybill({ id })
  expect([store.getAuxiliarybillInfo?.state, row?.state]).toEqual(['pas_executing', 'pas_executing'])
  await store.fetchAuxiliarybillByOID({ data: { filter: { auxiliaryID: other?.auxiliaryID } } })
  await store.finishAuxiliarybill({ id })
  expect([store.getAuxiliarybillInfo?.auxiliaryID, row?.state]).toEqual([other?.auxiliaryID, 'pas_done'])

  await expect(store.fetchAuxiliarybillByOID({ data: { filter: { auxiliaryID: 'gone' } } })).rejects.toThrow()
  expect(store.getAuxiliarybillInfo?.auxiliaryID).toBe(other?.auxiliaryID)
})
