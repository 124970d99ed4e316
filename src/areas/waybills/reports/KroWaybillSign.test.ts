import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useAppStore } from '@/store/modules/app'
import { useWaybillStore } from '@/store/modules/waybill'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import KroWaybillSign from './KroWaybillSign.vue'

vi.mock('@/ui/alert')
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it('sends nothing if the plant has reduced the sent volume below the signed volume that the user entered', async () => {
  registerEvents(StepRegistry)
  vi.mocked(askUser).mockResolvedValue(true)
  await signInAs('customer', server)
  const waybill = server.world.waybills.rows.find(({ state }) => state === 'ptds_unloading')
  if (!waybill) throw new Error('no waybill is being unloaded')
  waybill.totalVolume = 10
  useWaybillStore().setWaybillOID({ taskDetailID: waybill.taskDetailID })
  const page = mount(KroWaybillSign)
  const submit = async () => {
    await useAppStore()
      .getBottomBtn.find(({ title }) => title === '提交')
      ?.func?.(undefined)
    await flushPromises()
  }
  await expect.poll(() => page.find('input').exists()).toBe(true)
  await page.get('input').setValue('9.5')
  await page
    .findAll('button')
    .find((button) => button.text() === '方量多送')
    ?.trigger('click')

  waybill.totalVolume = 9
  await submit()
  expect(useAppStore().getSnackBar.text).toBe('货单已变更，请核对后再提交')
  await submit()
  expect(page.text()).toContain('签收方量不能大于发货方量9方')
  expect(server.requests().filter(({ method }) => method !== 'GET')).toEqual([])
  page.unmount()
})
