import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import KroTaskPlanForProject from './KroTaskPlanForProject.vue'

vi.mock('@/ui/alert')
const server = useLocalServer({ now: '2024-05-20T14:30:00+08:00' })
useTestStore()

it('removes a deleted plan from the list after a lost response, as soon as the device is back online', async () => {
  await signInAs('scheduler', server)
  const page = mount(KroTaskPlanForProject, { global: { config: { errorHandler: () => undefined } } })
  const countPlans = () => page.findAll('.van-button').length
  await expect.poll(countPlans).toBeGreaterThan(0)
  const count = countPlans()

  vi.mocked(askUser).mockResolvedValue(true)
  const offline = { path: '/', lost: true }
  server.fail(offline)
  server.fail({ path: pathOf('TASKS_BATCH_PLAN_URL'), method: 'DELETE', lost: true, processed: true, times: 1 })
  await page.get('.van-button').trigger('click')
  await expect.poll(() => page.find('.van-button--loading').exists()).toBe(false)
  expect(countPlans()).toBe(count)

  offline.lost = false
  window.dispatchEvent(new Event('online'))
  await expect.poll(countPlans).toBe(count - 1)
  page.unmount()
})
