import { expect, it, vi } from 'vitest'
import { platform } from '@/platform'
import { hasRunningAction } from '@/store/requests/inFlight'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { scanRecord } from './scanRecord'

useTestStore()

it('a scan counts as a running action, so that the app does not reload while the camera is open', async () => {
  usePhone()
  let cancelScan = () => {}
  vi.spyOn(platform.scanner, 'scan').mockReturnValue(new Promise((resolve) => (cancelScan = () => resolve(undefined))))
  const scan = scanRecord('prd_task_detail')
  expect(hasRunningAction()).toBe(true)
  cancelScan()
  expect(await scan).toEqual({})
  expect(hasRunningAction()).toBe(false)
})
