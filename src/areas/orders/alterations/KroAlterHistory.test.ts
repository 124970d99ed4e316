import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useOrderStore } from '@/store/modules/order'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import KroAlterHistory from './KroAlterHistory.vue'

vi.mock('@/ui/alert')
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it('shows that a request was withdrawn after a lost response, as soon as the device is back online', async () => {
  registerEvents(StepRegistry)
  vi.mocked(askUser).mockResolvedValue(true)
  const { id, name } = await signInAs('customer', server)
  const order = server.world.orders.rows[0]
  if (!order) throw new Error('no order')
  const { taskID, taskNo, tid } = order
  server.world.alterations.add({
    ...{ taskChangeID: 'change', taskID, taskNo, tid, createTime: '2024-05-20T14:00:00+08:00' },
    ...{ senderName: name ?? '', creatorID: id, creatorName: name ?? '', body: '', message: '', remark: '' },
  })
  useOrderStore().setOrderOID({ taskID })
  const page = mount(KroAlterHistory)
  await expect.poll(() => page.text()).toContain('撤回变更')

  const offline = { path: '/', lost: true }
  server.fail(offline)
  server.fail({ path: pathOf('PRD_TASK_CANCEL_CHANGE_URL'), lost: true, processed: true, times: 1 })
  await page.get('.van-button').trigger('click')
  await expect.poll(() => page.find('.van-button--loading').exists()).toBe(false)
  expect(page.text()).not.toContain('已撤回')

  offline.lost = false
  window.dispatchEvent(new Event('online'))
  await expect.poll(() => page.text()).toContain('已撤回')
  page.unmount()
})
