import { useLocalServer } from '@devserver/testing'
import { expect, it, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useStatiscustomerStore } from '@/store/modules/statiscustomer'
import { signInAs, useShell } from '@/testing/shell'
import { askUser } from '@/ui/alert'
import { getCopy } from '@/util/values'
import { changeDuty } from './customerDuty'

vi.mock('@/ui/alert', { spy: true })
const server = useLocalServer()
useShell()

const me = { contactMobileNo: '' }
const nobody = { contactMobileNo: '' }
const colleague = { contactMobileNo: '13500000003' }

it.each([
  ['nothing', me, {}, '休班成功', nobody],
  ['a colleague takes over', me, colleague, '休班成功', colleague],
  ['the order is cancelled', me, { state: 'pts_cancelled' }, '状态已变更，请查看最新状态', me],
  ['nothing', nobody, {}, '当班成功', me],
  ['a colleague takes over', nobody, colleague, '现场联系人已变更，请核对后再提交', colleague],
  ['the order is cancelled', nobody, { state: 'pts_cancelled' }, '状态已变更，请查看最新状态', nobody],
] as const)('handles this change during the confirmation: %s', async (_, before, meanwhile, says, after) => {
  const { id, mobileNo } = await signInAs('customer', server)
  me.contactMobileNo = mobileNo
  const { data: own } = await useStatiscustomerStore().fetchOrdersForCustomer({ id })
  const order = server.world.orders.find(own.find(({ state }) => state === 'pts_opening')?.taskID ?? '')
  if (!order) throw new Error('no order of his is being delivered')
  Object.assign(order, before)
  vi.mocked(askUser).mockImplementation(async () => Boolean(Object.assign(order, meanwhile)))
  await changeDuty(getCopy(order))
  await expect.poll(() => useAppStore().getSnackBar.text).toBe(says)
  expect(order).toMatchObject(after)
})
