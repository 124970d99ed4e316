import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { Option } from '@/common/form/options'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroPumpTaskArrangeList from './KroPumpTaskArrangeList.vue'

const server = useLocalServer()
useTestStore()

/** Opens the form for an order with at least two pumps. */
async function openForm() {
  await signInAs('pump', server)
  const order = server.world.orders.rows.find(
    ({ state, prdTaskPumpDetail = [] }) => state === 'pts_opening' && prdTaskPumpDetail.length > 1,
  )
  if (!order) throw new Error('no order with two pumps')
  useOrderStore().setOrderOID(order)
  const form = mount(KroPumpTaskArrangeList)
  const app = useAppStore()
  await expect.poll(() => app.getBottomBtn).toHaveLength(1)
  const submit = async () => app.getBottomBtn[0]?.func?.(undefined)
  return { order, form, submit }
}

const sentChanges = () => server.requests().filter(({ method }) => method !== 'GET')

it('sends nothing if another user has selected a different driver, and shows that driver', async () => {
  const { order, form, submit } = await openForm()
  const [pump] = order.prdTaskPumpDetail ?? []
  const field = form.findAllComponents({ name: 'CrewField' }).find((one) => one.props('label') === '驾驶员:')
  const drivers: Option<string>[] = field?.props('options') ?? []
  const [selected, other] = drivers.filter(({ value }) => value !== pump?.driverUser?.sid)
  if (!field || !pump || !selected || !other) throw new Error('no choice of drivers')

  field.vm.$emit('update:modelValue', selected.value)
  pump.driverUser = { sid: other.value, name: other.name }
  await submit()
  await flushPromises()
  expect(field.text()).toContain(`刚刚变更：${other.name}`)
  expect(sentChanges()).toEqual([])
})

it('takes a pump and its crew off the order without a replacement', async () => {
  const { form, submit } = await openForm()
  await form.get('[role=group] button').trigger('click')
  const getEntry = () =>
    [...document.querySelectorAll('button')].find(({ textContent }) => textContent.trim() === '不安排')
  await expect.poll(getEntry).toBeDefined()
  getEntry()?.click()
  await submit()
  expect(sentChanges()[0]?.body).toMatchObject({ pumpCarSid: '', pumpmanSids: [], pumpDriverSid: '' })
})

it('sends no more requests after the session has expired, and keeps showing the reason', async () => {
  const { submit } = await openForm()
  server.fail({
    path: '/ibase/api/v1/prd-task/pumps',
    message: 'account login from other device',
    status: 401,
    times: 1,
  })
  await submit().catch(() => undefined)
  expect(sentChanges()).toHaveLength(1)
  expect(useAppStore().getSnackBar.text).toBe('您的帐号已经在其他设备登录')
})
