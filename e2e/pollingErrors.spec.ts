import type { DemoRole } from '../devserver/accounts'
import { button } from './fields'
import { expect, test, waitForRetry } from './fixtures'

/** Screens that poll, and the path of one of their requests. */
const pollingErrors: [DemoRole, tile: string, loadedText: string, path: string, message: string][] = [
  ['driver', '', '31号车', '/base/api/v1/car/', '车辆信息有误'],
  ['customer', '', '联系司机', '/bills/api/v1/prd-task-detail', '货单信息有误'],
  ['scheduler', '生产调度', '240520-0034', '/bills/api/v1/prd-task-detail', '货单信息有误'],
]
for (const [role, tile, loadedText, path, message] of pollingErrors) {
  test(`a ${role} user sees a repeated polling error only once`, async ({ page, server, signIn }) => {
    await page.clock.install({ time: '2024-05-20T10:00:00+08:00' })
    await server.reset('2024-05-20T10:00:00+08:00')
    await signIn(role)
    if (tile) await button(page, tile).click()
    // The first load succeeds.
    await expect(page.getByText(loadedText).first()).toBeVisible()
    const failure = page.getByRole('alert').filter({ hasText: message })
    const failNextPoll = async () => {
      await server.fail({ path, status: 400, message, times: 1 })
      await page.clock.fastForward(61_000)
      await server.waitForFaults()
      await page.waitForTimeout(100)
    }
    await failNextPoll()
    await expect(failure).toBeVisible()
    await page.clock.fastForward(3000)
    await expect(failure).toBeHidden()
    await failNextPoll()
    await expect(failure).toBeHidden()
  })
}

for (const role of ['driver', 'customer', 'pump'] as const) {
  test(`a ${role} user who is offline sees one error in ten minutes, and a notice beside the title until they are online`, async ({
    page,
    server,
    signIn,
    context,
  }) => {
    await page.clock.install({ time: '2024-05-20T10:00:00+08:00' })
    await server.reset('2024-05-20T10:00:00+08:00')
    await signIn(role)
    await expect(page.getByText(/车次|联系司机|泵送任务/).first()).toBeVisible()
    await page.clock.fastForward(3000)
    const failure = page.getByRole('alert').filter({ hasText: '网络异常' })
    const waitForError = () => waitForRetry(page, () => expect(failure).toBeVisible({ timeout: 2000 }))
    await context.setOffline(true)
    await waitForError()
    await page.clock.fastForward(4000)
    await expect(failure).toBeHidden()
    await Promise.all([page.waitForEvent('requestfailed'), page.clock.fastForward(61_000)])
    await page.waitForTimeout(300)
    await expect(failure).toBeHidden()
    await page.clock.fastForward(9 * 60_000)
    await waitForError()

    const notice = page.getByRole('status').filter({ hasText: '(连接不畅)' })
    await expect(notice).toBeVisible()
    await context.setOffline(false)
    await expect(notice).toBeHidden()
  })
}
