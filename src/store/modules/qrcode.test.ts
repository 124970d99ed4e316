import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useQrcodeStore } from './qrcode'

const server = useLocalServer()
useTestStore()

it('finds the waybill of a scanned code, and rejects the code if another type is expected', async () => {
  await signInAs('driver', server)
  const store = useQrcodeStore()
  const scan = (relationResourceType: 'prd_task_detail' | 'sys_car') =>
    store.dispatchQrcode({ data: { quickResponseCodeID, relationResourceType, action: 'get' } })
  const { quickResponseCodeID } = await store.createQrcode({
    data: { relationResourceId: 'waybill0002', relationResourceType: 'prd_task_detail' },
  })

  expect((await scan('prd_task_detail')).relationResourceId).toBe('waybill0002')
  await expect(scan('sys_car')).rejects.toThrow()
  expect(store.getQrcodeInfo).toMatchObject({ relationResourceId: 'waybill0002' })
})
