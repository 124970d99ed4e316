import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useEquipmentStore } from './equipment'

const server = useLocalServer()
useTestStore()

it('a request to delete a repair fails without a response, even if the store no longer contains the repair', async () => {
  await signInAs('equipment', server)
  server.fail({ path: '/vantix/webapi/service/pqe/EqmKroDeleteMaintain', lost: true })
  await expect(useEquipmentStore().deleteRepairTask({ data: { sid: 'r1' } })).rejects.toThrow('Network Error')
})
