import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { useOrderStore } from '@/store/modules/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { dayFromToday } from '@/util/dateUtil'
import KroScheOrderStart from './KroScheOrderStart.vue'

vi.mock('@/ui/alert', { spy: true })
useTestStore()
const server = useLocalServer()

it.each([
  { days: 0, questions: 0, changes: 1 },
  { days: 1, questions: 1, changes: 0 },
  { days: -1, questions: 1, changes: 0 },
])('starts an order only after a question if it is arranged for another day: %o', async (expected) => {
  await signInAs('scheduler', server)
  const order = server.world.orders.rows.find(({ state }) => state === 'pts_progressing')
  if (!order) throw new Error('no order')
  Object.assign(order, { arrangeTime: `${dayFromToday(expected.days)}T11:00:00`, scheduledEcph: 35 })
  useOrderStore().setOrderOID(order)
  const askUserMock = vi.mocked(askUser).mockReset().mockResolvedValue(false)

  const page = mount(KroScheOrderStart, { shallow: true })
  await expect.poll(() => useAppStore().getBottomBtn).toHaveLength(1)
  await useAppStore().getBottomBtn[0]?.func?.(undefined)
  expect(askUserMock).toHaveBeenCalledTimes(expected.questions)
  expect(server.requests().filter(({ method }) => method !== 'GET')).toHaveLength(expected.changes)
  page.unmount()
})
