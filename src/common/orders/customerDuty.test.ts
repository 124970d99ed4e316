import { useLocalServer } from '@devserver/testing'
import { expect, it, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useStatiscustomerStore } from '@/store/modules/statiscustomer'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { getCopy } from '@/util/values'
import { changeDuty } from './customerDuty'

vi.mock('@/ui/alert', { spy: true })
const server = useLocalServer()
useTestStore()

/** The signed-in user, whose phone number is set in the test. */
const user = { contactMobileNo: '' }
const nobody = { contactMobileNo: '' }
const colleague = { contactMobileNo: '13500000003' }

it.each([
  ['ends the duty', user, {}, '休班成功', nobody],
  ['keeps a colleague who takes over during the confirmation', user, colleague, '休班成功', colleague],
  [
    'does not end the duty if the order is cancelled during the confirmation',
    user,
    { state: 'pts_cancelled' },
    '状态已变更，请查看最新状态',
    user,
  ],
  ['starts the duty', nobody, {}, '当班成功', user],
  [
    'does not replace a colleague who takes over during the confirmation',
    nobody,
    colleague,
    '现场联系人已变更，请核对后再提交',
    colleague,
  ],
  [
    'does not start the duty if the order is cancelled during the confirmation',
    nobody,
    { state: 'pts_cancelled' },
    '状态已变更，请查看最新状态',
    nobody,
  ],
] as const)('%s', async (_, before, meanwhile, message, after) => {
  const { id, mobileNo } = await signInAs('customer', server)
  user.contactMobileNo = mobileNo
  const { data: orders } = await useStatiscustomerStore().fetchOrdersForCustomer({ id })
  const order = server.world.orders.find(orders.find(({ state }) => state === 'pts_opening')?.taskID ?? '')
  if (!order) throw new Error('the customer has no order in progress')
  Object.assign(order, before)
  vi.mocked(askUser).mockImplementation(async () => Boolean(Object.assign(order, meanwhile)))
  await changeDuty(getCopy(order))
  await expect.poll(() => useAppStore().getSnackBar.text).toBe(message)
  expect(order).toMatchObject(after)
})
