import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useAppStore } from '@/store/modules/app'
import { useWaybillStore } from '@/store/modules/waybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import KroWaybillInfo from './KroWaybillInfo.vue'

vi.mock('@/ui/alert')
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it('shows that unloading has started after a lost response, as soon as the device is back online', async () => {
  registerEvents(StepRegistry)
  await signInAs('driver', server)
  const waybill = server.world.waybills.rows.find(
    ({ state, pourWay }) => state === 'ptds_delivering' && pourWay !== 'ptpw_pumping',
  )
  if (!waybill) throw new Error('no waybill is being delivered')
  useWaybillStore().setWaybillOID({ taskDetailID: waybill.taskDetailID })
  const page = mount(KroWaybillInfo)
  const getButton = (name: string) => useAppStore().getBottomBtn.find(({ title }) => title === name)
  await expect.poll(() => getButton('卸料开始')).toBeDefined()

  vi.mocked(askUser).mockResolvedValue(true)
  const offline = { path: '/', lost: true }
  server.fail(offline)
  server.fail({ path: '/', method: 'PUT', lost: true, processed: true, times: 1 })
  await getButton('卸料开始')?.func?.(undefined)
  await expect.poll(() => useAppStore().getBottomBtn).toEqual([])
  expect([waybill.state, page.get('[aria-current=step]').text()]).toEqual(['ptds_unloading', '运送中'])

  offline.lost = false
  window.dispatchEvent(new Event('online'))
  await expect.poll(() => page.get('[aria-current=step]').text()).toBe('施工中')
  expect(getButton('货单剩退')).toBeDefined()
  page.unmount()
})
