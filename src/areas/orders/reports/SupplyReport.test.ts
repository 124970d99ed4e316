import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, onTestFinished } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import SupplyReport from './SupplyReport.vue'
import type { SUPPLY_REPORTS } from './supplyReports'

const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

async function openReport(kind: keyof typeof SUPPLY_REPORTS, volumes: Pick<Order, 'reportCa' | 'deliverCa'>) {
  await signInAs('customer', server)
  const order = server.world.orders.rows.find(({ state }) => state === 'pts_opening')
  if (!order) throw new Error('no order is being supplied')
  Object.assign(order, volumes)
  useOrderStore().setOrderOID(order)
  const page = mount(SupplyReport, { props: { kind } })
  onTestFinished(() => page.unmount())
  await expect.poll(() => page.find('input').exists()).toBe(true)
  return { order, page }
}

async function submit() {
  await useAppStore().getBottomBtn[0]?.func?.(undefined)
  await flushPromises()
}

const getSentReports = () => server.requests().filter(({ method }) => method !== 'GET')

it.each([
  ['amount', 50, -49],
  ['resume', 120, 21],
] as const)(
  'does not reduce the volume below what the plant has sent while the form was open (%s)',
  async (kind, deliverCa, min) => {
    const { order, page } = await openReport(kind, { reportCa: 100, deliverCa: 40 })
    await page.get('input').setValue('-59')

    order.deliverCa = deliverCa
    await submit()
    expect(page.text()).toContain(`方量追加(减)不能小于${min}方`)
    expect(getSentReports()).toEqual([])
  },
)

it('accepts a volume above the initial one, even if the plant has sent more than was reported', async () => {
  const { page } = await openReport('resume', { reportCa: 30, deliverCa: 50 })
  await page.get('[aria-label=增加]').trigger('click')
  await submit()
  expect(getSentReports()).toMatchObject([
    { body: { body: expect.stringContaining('方量追加(减)11方, 累计报方为41') } },
  ])
})
