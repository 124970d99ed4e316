import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useLocalServer } from '@devserver/testing'
import type { MaterialReceipt } from '@devserver/world/plantTypes'
import { useAppStore } from '@/store/modules/app'
import { useMaterialdriverStore } from '@/store/modules/materialdriver'
import { leaveScreen } from '@/store/requests/context'
import { usePhone } from '@/testing/phone'
import { signInAs, useTestStore } from '@/testing/testStore'
import { useMaterialWork } from './useMaterialWork'

const server = useLocalServer()
useTestStore()

let receipt: MaterialReceipt
beforeEach(async () => {
  const { mobileNo } = await signInAs('materialDriver', server)
  const { receipts } = server.world
  const delivery = receipts.rows.find(
    ({ driverMobile, state }) => driverMobile === mobileNo && state === 'mrs_transportation',
  )
  if (!delivery) throw new Error('no delivery')
  receipt = delivery
})

/** Places the phone this many metres north of the plant. Its position counts, because the truck has no GPS device. */
function placePhone(metres: number) {
  const [longitude, latitude] = server.world.tenants.rows[0]?.geoFence.center ?? [0, 0]
  server.fail({ path: '/base/api/v1/car-last-gnss-info', message: 'GPS data not found' })
  return usePhone({ position: { longitude, latitude: latitude + metres / 111_319.5, accuracy: 10 } })
}

function openHomePage() {
  const screen = defineComponent({ setup: () => ({ work: useMaterialWork() }), render: () => null })
  return mount(screen).vm.work
}

const getMessage = () => useAppStore().getSnackBar.text

it('tries to queue a truck only once per refresh, even if the server still returns its old state', async () => {
  placePhone(9_900)
  const changeState = vi.spyOn(useMaterialdriverStore(), 'modifyMaterialReceiptState').mockResolvedValue()
  const fetchReceipts = vi.spyOn(useMaterialdriverStore(), 'fetchMaterialReceiptsForDriver')
  const work = openHomePage()
  await vi.waitFor(() => expect(fetchReceipts).toHaveBeenCalledTimes(2))
  await new Promise((resolve) => setTimeout(resolve, 200))
  expect([changeState.mock.calls.length, fetchReceipts.mock.calls.length]).toEqual([1, 2])

  await work.refresh()
  await vi.waitFor(() => expect(fetchReceipts).toHaveBeenCalledTimes(4))
  expect(changeState).toHaveBeenCalledTimes(2)
})

it("shows the error only once if a truck can't be queued automatically", async () => {
  placePhone(100)
  server.fail({ path: '/vantix/webapi/service/pqe/SvcKroModifyMaterialReceiptState', status: 504 })
  const changeState = vi.spyOn(useMaterialdriverStore(), 'modifyMaterialReceiptState')
  async function showsErrorAfter(attempt: number) {
    await vi.waitFor(() => expect(changeState).toHaveBeenCalledTimes(attempt))
    await expect(changeState.mock.results[attempt - 1]?.value).rejects.toThrow()
    const { visible } = useAppStore().getSnackBar
    useAppStore().setSnackBar({ value: { visible: false } })
    return visible
  }
  const work = openHomePage()
  expect(await showsErrorAfter(1)).toBe(true)
  await work.refresh()
  expect(await showsErrorAfter(2)).toBe(false)
})

it('queues a truck only near the plant, and says that it is too far away only after a manual attempt', async () => {
  server.world.configs.add({ code: 'other', key: 'material-vehicle-wait-dist', value: 5000 })
  const phone = placePhone(5_100)
  const work = openHomePage()
  await vi.waitFor(() => expect(work.distance.value).toBeCloseTo(5.1, 1))
  expect(getMessage()).not.toContain('过磅')
  await work.joinQueue(receipt)
  expect(getMessage()).toBe('您尚未在搅拌站内，不能排队过磅')

  phone.fail('position.current')
  await work.joinQueue(receipt)
  expect([getMessage(), receipt.state]).toEqual(['定位获取失败，无法排队过磅，请联系过磅员', 'mrs_transportation'])

  placePhone(100)
  server.fail({ path: '/vantix/webapi/service/pqe/SvcKroQueryMaterialReceiptList', status: 504 })
  await work.joinQueue(receipt)
  expect(work.shown.value).toEqual({ receipt: expect.objectContaining({ sid: receipt.sid, stateContent: '等待中' }) })
})

it('tells drivers who leave while the phone is determining its position only that their own attempt has ended', async () => {
  const phone = placePhone(20_000)
  const findPosition = vi.spyOn(phone.position, 'current').mockImplementation(() => {
    leaveScreen()
    return Promise.reject(new Error('timeout'))
  })
  const work = openHomePage()
  await vi.waitFor(() => expect(findPosition).toHaveBeenCalled())
  await flushPromises()
  expect(useAppStore().getSnackBar.visible).toBe(false)

  await work.joinQueue(receipt).catch(() => undefined)
  expect(getMessage()).toBe('您离开时货单还在核对，没有提交')
})

it('does not queue a truck after the driver has left, even if they asked for it during an automatic attempt', async () => {
  const phone = placePhone(100)
  const work = openHomePage()
  let joining: Promise<void> | undefined
  const findPosition = vi.spyOn(phone.position, 'current').mockImplementationOnce(() => {
    joining = work.joinQueue(receipt)
    leaveScreen()
    return Promise.reject(new Error('timeout'))
  })
  await vi.waitFor(() => expect(joining).toBeDefined())
  await joining
  expect([getMessage(), receipt.state]).toEqual(['您离开时货单还在核对，没有提交', 'mrs_transportation'])
  expect(findPosition).toHaveBeenCalledOnce()
})
