import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { navigation } from '@/app/navigation'
import { useAppStore } from '@/store/modules/app'
import { signInAs, useTestStore } from '@/testing/testStore'
import { showQrcode } from './showQrcode'

const server = useLocalServer()
const opened = useTestStore()

it('opens the QR code, unless the user closes the loading overlay first', async () => {
  await signInAs('driver', server)
  const app = useAppStore()
  const [waybill] = server.world.waybills.rows
  const open = () => showQrcode(navigation, '货单', 'prd_task_detail', waybill?.taskDetailID ?? '')

  const first = open()
  expect(app.getIsShowLoading).toBe(true)
  app.setIsShowLoading({ value: false })
  await first
  expect(opened).toEqual([])

  await open()
  expect([app.getIsShowLoading, opened]).toEqual([false, ['qrcodeshow']])
})
