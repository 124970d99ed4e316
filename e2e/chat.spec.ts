import type { Page } from '@playwright/test'
import { demoMobileNo, type DemoRole } from '../devserver/accounts'
import { button } from './fields'
import { expect, pullDown, setPageHidden, simulateReconnect, test, type Server } from './fixtures'
import { RECORD, tap } from './screenActions'

const message = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text })
const input = (page: Page) => page.getByRole('textbox', { name: '聊天内容' })

async function openConversationList(page: Page): Promise<void> {
  for (const text of ['消息', '菜单', '我的聊天']) await tap(page, text)
}

/** Waits until the app has signed in to the chat. Only then can others write to the user. */
const waitForChat = (page: Page) =>
  expect.poll(() => page.evaluate(() => localStorage.getItem('tinodeID'))).toBeTruthy()

/** Signs in several users, each on their own phone. Starts a conversation between them and opens it on all phones. */
async function openConversation<Roles extends DemoRole[]>(
  server: Server,
  signInOnNewPhone: (role: DemoRole) => Promise<Page>,
  roles: [...Roles],
  groupName?: string,
): Promise<{ [Index in keyof Roles]: Page }> {
  const pages = await Promise.all(roles.map(signInOnNewPhone))
  for (const page of pages) {
    await expect(page).not.toHaveURL(/login/)
    await openConversationList(page)
    await waitForChat(page)
  }
  await server.startConversation(roles, groupName)
  for (const page of pages) {
    await pullDown(page)
    await page.getByRole('button', { name: groupName ?? /线/ }).click()
    await expect(input(page)).toBeVisible()
    await expect(page.getByText('加载中......')).toBeHidden()
  }
  return pages as { [Index in keyof Roles]: Page }
}

const TINY_GIF = 'R0lGODlhAQABAIAAAP///wAAACwAAAAAAQABAAACAkQBADs='

/** Sends a file from the gallery. `content` is encoded as base64. */
async function sendFile(page: Page, name: string, content: string): Promise<void> {
  if (!(await button(page, '相册').isVisible())) await button(page, '图片').click()
  const chooser = page.waitForEvent('filechooser')
  await button(page, '相册').click()
  await (await chooser).setFiles({ name, mimeType: 'image/gif', buffer: Buffer.from(content, 'base64') })
}

async function sendMessage(page: Page, text: string): Promise<void> {
  await input(page).pressSequentially(text)
  await button(page, '发送').click()
  await expect(input(page)).toHaveText('')
}

test('a user can chat with the contacts of an order, but not with users who have never signed in to the chat', async ({
  server,
  signInOnNewPhone,
}) => {
  // The chat must connect right after the sign-in, even if the speech service is unavailable.
  await server.fail({ path: '/ibase/api/v1/assistant/baidu_oauth2_client_credentials', status: 503 })
  const [sale, customer] = await Promise.all([signInOnNewPhone('sale'), signInOnNewPhone('customer')])
  for (const page of [sale, customer]) {
    await waitForChat(page)
  }
  for (const [page, name] of [
    [sale, '王海涛'],
    [customer, '陈丽娟'],
  ] as const) {
    for (const text of ['订单', '待审核', '联系人']) await tap(page, text)
    await page.getByLabel(name).check()
    await tap(page, '发消息')
  }
  await sendMessage(sale, '方量对吗')
  await expect(message(customer, '方量对吗')).toBeVisible()

  await sale.evaluate(() => (location.hash = '#/contacts'))
  await sale.getByRole('checkbox').first().check()
  await tap(sale, '发消息')
  await expect(sale.getByText('对方尚未登录过聊天')).toBeVisible()
})

test('going back from a conversation shows the contacts of the same order', async ({ server, signInOnNewPhone }) => {
  const orders = await server.records<{ contractID: string; state: string }>('orders')
  const getOrderOfProject = (id: string) => orders.find(({ contractID }) => contractID === id) ?? {}
  await server.replace('orders', [
    { ...getOrderOfProject('contract0001'), state: 'pts_signing' },
    { ...getOrderOfProject('contract0004'), state: 'pts_arranging' },
  ])
  const [sale, ...others] = await Promise.all([
    signInOnNewPhone('sale'),
    signInOnNewPhone('customer'),
    signInOnNewPhone('driverAndCustomer'),
  ])
  for (const page of [sale, ...others]) {
    await waitForChat(page)
  }
  const contacts = sale.locator('label').filter({ has: sale.getByRole('checkbox') })
  const startChat = async (order: string, name: string) => {
    for (const text of ['订单', order, '联系人']) await tap(sale, text)
    await expect(contacts).toHaveText([name])
    await contacts.click()
    await tap(sale, '发消息')
    await expect(input(sale)).toBeVisible()
  }
  await startChat('3#楼5层梁板', '王海涛')
  await tap(sale, '返回')
  await startChat('1#楼屋面', '魏双全')
  await sale.evaluate(() => (location.hash = '#/about'))
  await expect(sale.getByRole('heading', { name: '关于' })).toBeVisible()
  await sale.goBack()
  await expect(sale.getByRole('heading', { name: '魏双全' })).toBeVisible()
  await expect(input(sale)).toBeVisible()
  await sale.goBack()
  await expect(contacts).toHaveText(['魏双全'])

  // Opened by its URL, the page lists all contacts, also after going back to it.
  await sale.evaluate(() => (location.hash = '#/about'))
  await expect(sale.getByRole('heading', { name: '关于' })).toBeVisible()
  await sale.evaluate(() => (location.hash = '#/contacts'))
  await expect(contacts).toHaveCount(20)
  await contacts.filter({ hasText: '王海涛' }).click()
  await tap(sale, '发消息')
  await expect(input(sale)).toBeVisible()
  await sale.goBack()
  await expect(contacts).toHaveCount(20)
  // Further back in the history, the page shows the contacts of the first order again.
  await expect(async () => {
    await sale.goBack()
    await expect(contacts).toHaveText(['王海涛'], { timeout: 1000 })
  }).toPass()
})

test('two users exchange text, emojis and pictures, and see which messages were read', async ({
  server,
  signInOnNewPhone,
}) => {
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])

  await sendMessage(driver, '<img src=x onerror=alert(1)> <b>5 & 6</b>')
  await expect(message(scheduler, '<img src=x onerror=alert(1)> <b>5 & 6</b>')).toBeVisible()
  await expect(message(driver, '5 & 6')).toContainText('【已读】')

  // An emoji is inserted at the caret, and the next one after it.
  await input(scheduler).pressSequentially('好的谢谢')
  await scheduler.keyboard.press('ArrowLeft')
  await scheduler.keyboard.press('ArrowLeft')
  await button(scheduler, '表情').click()
  await button(scheduler, '😁').click()
  await button(scheduler, '🤣').click()
  await expect(input(scheduler)).toHaveText('好的😁🤣谢谢')
  await input(scheduler).press('Enter')
  await expect(input(scheduler)).toHaveText('')
  await expect(message(driver, '谢谢').getByRole('img')).toHaveCount(2)
  // The message stays marked as read after the scheduler has replied.
  await expect(message(driver, '5 & 6')).toContainText('【已读】')

  await sendFile(driver, 'site.gif', TINY_GIF)
  await button(scheduler, '查看图片').click()
  await expect(scheduler.locator(`.van-image-preview img[src$="${TINY_GIF}"]`)).toBeVisible()
  await scheduler.locator('.van-image-preview__close-icon').click()

  // In a hidden window, messages arrive without being read.
  await setPageHidden(scheduler, true)
  for (const text of ['有人吗', '听到请回复']) await sendMessage(driver, text)
  await expect(message(scheduler, '听到请回复')).toBeVisible()
  await expect(message(driver, '有人吗')).toContainText('【未读】')
  await setPageHidden(scheduler, false)
  await expect(message(driver, '有人吗')).toContainText('【已读】')

  await button(scheduler, '返回').click()
  await expect(scheduler).toHaveURL(/messagebox/)
  await sendMessage(driver, '在吗')
  await expect(message(driver, '在吗')).toContainText('【未读】')
})

test('tapping the waybill in a message shows its details', async ({ server, signInOnNewPhone }) => {
  const [waybill] = await server.records<{ taskDetailID: string; taskID: string }>('waybills')
  if (!waybill) throw new Error('no waybill')
  await server.change('waybills', waybill.taskDetailID, { state: 'ptds_returning', distance: 12.345, signVolume: 0 })
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])

  await sendMessage(driver, `货单@#F7#@的事情@#${waybill.taskDetailID}#@@#${waybill.taskID}#@】`)
  await button(scheduler, '货单F7的事情】').click()
  const dialog = scheduler.getByRole('dialog')
  await expect(dialog).toContainText('(回程中)')
  await expect(dialog).toContainText('签收放量：暂未签收')
  await expect(dialog).toContainText('总距离：12.35公里')
})

test('a conversation about a waybill links to it only once, even if the user leaves and returns', async ({
  signInOnNewPhone,
}) => {
  const [driver, scheduler] = await Promise.all([signInOnNewPhone('driver'), signInOnNewPhone('scheduler')])
  for (const page of [driver, scheduler]) {
    await waitForChat(page)
  }
  for (const text of ['货单', RECORD, '联系人']) await tap(driver, text)
  await driver.getByLabel('周晓燕').check()
  await tap(driver, '发消息')
  const link = message(driver, '我想和你讨论')
  await expect(link).toBeVisible()
  await driver.goBack()
  await expect(driver.getByLabel('周晓燕')).toBeVisible()
  await driver.goForward()
  await sendMessage(driver, '少了一方')
  await expect(message(driver, '少了一方')).toBeVisible()
  await expect(link).toHaveCount(1)
})

test('a returning user sees all missed messages without gaps, and loads earlier ones page by page', async ({
  server,
  signInOnNewPhone,
}) => {
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  for (let at = 1; at <= 12; at += 1) await sendMessage(driver, `第${at}车`)
  await expect(message(scheduler, '第12车')).toBeVisible()
  await button(scheduler, '返回').click()
  await expect(scheduler).toHaveURL(/messagebox/)
  for (let at = 13; at <= 23; at += 1) await sendMessage(driver, `第${at}车`)
  // The conversation is now longer than the screen. The space key must type into the message, not scroll.
  await sendMessage(driver, '第24车 5 公里')

  await expect(button(scheduler, '菜单')).toHaveClass(/has-news/)
  await tap(scheduler, '菜单')
  await tap(scheduler, '我的聊天 (12)')
  await scheduler.getByRole('button', { name: /在线 ?12$/ }).click()
  await expect(message(driver, '第13车')).toContainText('【已读】')
  // The unread messages are on the last two pages.
  await expect(scheduler.getByRole('listitem')).toHaveCount(20)
  await expect(message(scheduler, '第24车 5 公里')).toBeInViewport()
  await scheduler.locator('.scroll-container').evaluate((box) => (box.scrollTop = 0))
  await pullDown(scheduler)
  await expect(scheduler.getByRole('listitem')).toHaveCount(24)
  await expect(message(scheduler, '第5车')).toBeInViewport()

  // A new message does not move what the user is reading. It is read when they scroll to it.
  await sendMessage(driver, '第25车')
  await expect(button(scheduler, '新消息')).toBeVisible()
  await expect(message(scheduler, '第5车')).toBeInViewport()
  await expect(message(driver, '第25车')).toContainText('【未读】')
  await button(scheduler, '新消息').click()
  await expect(message(scheduler, '第25车')).toBeInViewport()
  await expect(message(driver, '第25车')).toContainText('【已读】')
  await expect(button(scheduler, '新消息')).toBeHidden()
  // The user's own message scrolls the list, too.
  await scheduler.locator('.scroll-container').evaluate((box) => (box.scrollTop = 0))
  await sendMessage(scheduler, '收到')
  await expect(message(scheduler, '收到')).toBeInViewport()

  // With a mouse, the wheel loads earlier messages, too.
  await driver.reload()
  await expect(driver).toHaveURL(/home/)
  await openConversationList(driver)
  await driver.getByRole('button', { name: /线/ }).click()
  await expect(driver.getByRole('listitem')).toHaveCount(10)
  await driver.locator('.scroll-container').evaluate((box) => (box.scrollTop = 0))
  await message(driver, '第17车').hover()
  await driver.mouse.wheel(0, -100)
  await expect(driver.getByRole('listitem')).toHaveCount(20)
  await expect(message(driver, '第17车')).toBeInViewport()
})

test('loading missed messages resumes after the connection was lost', async ({ server, signInOnNewPhone }) => {
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  await sendMessage(driver, '第1车')
  let disconnects = 0
  await scheduler.routeWebSocket(/channels/, (client) => {
    const connection = client.connectToServer()
    connection.onMessage((packet) => {
      // Messages arrive newest first, so the fifth has arrived already.
      if (disconnects || !String(packet).includes('第4车')) return client.send(packet)
      disconnects += 1
      void client.close()
    })
  })
  await scheduler.reload()
  await expect(scheduler).toHaveURL(/home/)
  await openConversationList(scheduler)
  await scheduler.getByRole('button', { name: /线/ }).click()
  await expect(message(scheduler, '第1车')).toBeVisible()
  await button(scheduler, '返回').click()
  await expect(scheduler).toHaveURL(/messagebox/)
  for (let at = 2; at <= 5; at += 1) await sendMessage(driver, `第${at}车`)

  await tap(scheduler, '菜单')
  await tap(scheduler, '我的聊天 (4)')
  await scheduler.getByRole('button', { name: /在线 ?4$/ }).click()
  await expect.poll(() => disconnects).toBe(1)
  await expect(scheduler.getByRole('listitem')).toContainText(['第1车', '第2车', '第3车', '第4车', '第5车'])
})

test('the chat reports a lost connection, keeps the unsent text and reconnects', async ({
  server,
  signInOnNewPhone,
}) => {
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  await sendMessage(driver, '出发了')
  await expect(message(driver, '出发了')).toContainText('【已读】')
  await server.setChatOpen(false)
  await expect(driver.getByText('连接已断开，正在重新连接')).toBeVisible()
  // Without a connection, a reopened conversation doesn't know yet which messages have been read.
  await button(driver, '返回').click()
  await openConversationList(driver)
  await driver.getByRole('button', { name: /线/ }).click()
  await expect(message(driver, '出发了')).toBeVisible()
  await expect(message(driver, '出发了')).not.toContainText('读】')
  await input(driver).pressSequentially('堵车了')
  await button(driver, '发送').click()
  await expect(driver.getByText('发送失败，请重试')).toBeVisible()
  await expect(input(driver)).toHaveText('堵车了')

  await server.setChatOpen(true)
  await expect(message(driver, '出发了')).toContainText('【已读】')
  await expect(driver.getByText('连接已断开，正在重新连接')).toBeHidden()
  await button(driver, '发送').click()
  await expect(message(scheduler, '堵车了')).toBeVisible()
})

test('contacts are shown as offline while the chat server is unreachable', async ({ server, signInOnNewPhone }) => {
  const [, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  await button(scheduler, '返回').click()
  await openConversationList(scheduler)
  const contact = scheduler.getByRole('button', { name: /[在离]线/ })
  await expect(contact).toContainText('在线')
  await server.setChatOpen(false)
  await expect(contact).toContainText('离线')
  await server.setChatOpen(true)
  await simulateReconnect(scheduler)
  await expect(contact).toContainText('在线')
})

test('a delivered message counts as sent even if the connection breaks before the confirmation', async ({
  server,
  signInOnNewPhone,
}) => {
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  let disconnects = 0
  await driver.routeWebSocket(/channels/, (client) => {
    const connection = client.connectToServer()
    connection.onMessage((packet) => {
      const isConfirmation = String(packet).includes('"code":202')
      if (!isConfirmation || disconnects) return client.send(packet)
      disconnects += 1
      void client.close()
    })
  })
  await driver.reload()
  await expect(driver).toHaveURL(/homepagedriver/)
  await openConversationList(driver)
  await driver.getByRole('button', { name: /线/ }).click()
  await sendMessage(driver, '堵车了')
  expect(disconnects).toBe(1)
  await expect(driver.getByText('发送失败，请重试')).toBeHidden()
  await expect(message(driver, '堵车了')).toHaveCount(1)
  await expect(message(scheduler, '堵车了')).toHaveCount(1)
})

test('an undelivered message stays in the input while earlier messages load', async ({ server, signInOnNewPhone }) => {
  const [driver] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  await sendMessage(driver, '我到了')
  let disconnects = 0
  await driver.routeWebSocket(/channels/, (client) => {
    const connection = client.connectToServer()
    // The earlier messages arrive only after the user has typed a new one.
    connection.onMessage(
      (packet) => void setTimeout(() => client.send(packet), String(packet).includes('我到了') ? 2000 : 0),
    )
    client.onMessage((packet) => {
      if (disconnects || !String(packet).includes('"pub"')) return connection.send(packet)
      disconnects += 1
      void client.close()
    })
  })
  await driver.reload()
  await expect(driver).toHaveURL(/homepagedriver/)
  await openConversationList(driver)
  await driver.getByRole('button', { name: /线/ }).click()
  await input(driver).pressSequentially('堵车了')
  await button(driver, '发送').click()
  await expect(driver.getByText('发送失败，请重试')).toBeVisible({ timeout: 30_000 })
  await expect(message(driver, '我到了')).toBeVisible()
  await expect(input(driver)).toHaveText('堵车了')
})

test('unsent text is kept when the user leaves the conversation, unless it is delivered after all', async ({
  server,
  signInOnNewPhone,
}) => {
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  const leaveAndReturn = async () => {
    await button(driver, '返回').click()
    await openConversationList(driver)
    await driver.getByRole('button', { name: /线/ }).click()
  }
  await input(driver).pressSequentially('货单号是')
  await leaveAndReturn()
  await expect(input(driver)).toHaveText('货单号是')

  // The user leaves while the message is being sent, and even before the conversation has loaded.
  await server.setChatPaused(true)
  await leaveAndReturn()
  await expect(input(driver)).toHaveText('货单号是')
  await button(driver, '发送').click()
  await leaveAndReturn()
  await expect(input(driver)).toHaveText('货单号是')
  await server.setChatPaused(false)
  await expect(input(driver)).toHaveText('')
  await expect(message(scheduler, '货单号是')).toHaveCount(1)
  await sendMessage(scheduler, '哪一张')
  await expect(message(driver, '哪一张')).toBeVisible()
  await leaveAndReturn()
  await expect(message(driver, '货单号是')).toBeVisible()
  await expect(input(driver)).toHaveText('')
})

test('a message that is delivered late is removed from the input, unless the user has edited it', async ({
  server,
  signInOnNewPhone,
}) => {
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  await server.setChatPaused(true)
  await input(driver).pressSequentially('堵车了')
  await input(scheduler).pressSequentially('到哪了')
  for (const page of [driver, scheduler]) await button(page, '发送').click()
  for (const page of [driver, scheduler])
    await expect(page.getByText('发送失败，请重试')).toBeVisible({ timeout: 30_000 })
  await input(scheduler).pressSequentially('？')
  // Meanwhile the phone ends the driver's app.
  await driver.reload()
  await expect(input(driver)).toHaveText('堵车了')

  await server.setChatPaused(false)
  await expect(driver.getByText('消息发送成功')).toBeVisible()
  await expect(input(driver)).toHaveText('')
  await expect(message(scheduler, '到哪了')).toBeVisible()
  await expect(input(scheduler)).toHaveText('到哪了？')
  // Sending the same text again is a new message.
  await sendMessage(driver, '堵车了')
  await expect(message(scheduler, '堵车了')).toHaveCount(2)
})

test('an unreadable picture is refused, and the user can write while another one is being sent', async ({
  server,
  signInOnNewPhone,
}) => {
  const [driver, scheduler] = await openConversation(server, signInOnNewPhone, ['driver', 'scheduler'])
  await sendFile(driver, 'renamed.gif', btoa('%PDF-1.4'))
  await expect(driver.getByText('图片无法读取，请换一张')).toBeVisible()

  await server.setChatPaused(true)
  await sendFile(driver, 'site.gif', TINY_GIF)
  await button(driver, '后台发送').click()
  await input(driver).pressSequentially('看照片')
  await button(driver, '发送').click()
  await server.setChatPaused(false)
  await expect(message(scheduler, '看照片')).toBeVisible()
  await expect(button(scheduler, '查看图片')).toHaveCount(1)
})

test('the owner of a group can remove members and dissolve it; other members can leave it', async ({
  server,
  signInOnNewPhone,
}) => {
  const [owner, pump, pipe] = await openConversation(server, signInOnNewPhone, ['scheduler', 'pump', 'pipe'], '三号楼')
  const openMembers = async (page: Page) => {
    await button(page, '菜单').click()
    await page.getByRole('menuitem', { name: '组群信息' }).click()
  }
  await expect(owner.getByRole('heading', { name: '三号楼 (3)' })).toBeVisible()
  await sendMessage(pump, '到了')
  await expect(message(pipe, '到了')).toBeVisible()

  await openMembers(pipe)
  await expect(pipe.getByRole('button', { name: /移出/ })).toHaveCount(0)
  await button(pipe, '退出本群').click()
  await button(pipe, '退出').click()
  await expect(pipe.getByText('您已退出本群')).toBeVisible()
  await expect(pipe).toHaveURL(/contactlist/)
  await expect(pipe.getByRole('button', { name: '三号楼' })).toHaveCount(0)
  await sendMessage(owner, '收到')
  await expect(message(pump, '收到')).toBeVisible()

  await openMembers(owner)
  const removeButton = owner.getByRole('button', { name: /^移出.+/ }).first()
  await removeButton.click()
  await button(owner, '取消').click()
  await expect(owner.getByRole('dialog', { name: /确定移出/ })).toBeHidden()
  await removeButton.click()
  await button(owner, '移出').click()
  await expect(owner.getByText('已将该成员移出群聊')).toBeVisible()
  await expect(owner.getByRole('heading', { name: '三号楼 (1)' })).toBeVisible()
  await button(pump, '发送').click()
  await expect(pump.getByText('群信息失效或已被移出群聊')).toBeVisible()
  await expect(pump).toHaveURL(/contactlist/)

  await openMembers(owner)
  await button(owner, '解散本群').click()
  await button(owner, '解散').click()
  await expect(owner.getByText('组群已成功解散')).toBeVisible()
  await expect(owner).toHaveURL(/contactlist/)
})

test('a user can search for contacts and create a group chat', async ({ server, signInOnNewPhone }) => {
  const [scheduler, driver, pump] = await Promise.all([
    signInOnNewPhone('scheduler'),
    signInOnNewPhone('driver'),
    signInOnNewPhone('pump'),
  ])
  // Users can be added to a group only after their app has signed in to the chat once.
  for (const page of [driver, pump]) {
    await expect(page).not.toHaveURL(/login/)
    await page.evaluate(() => void (location.hash = '#/contactlist'))
    await waitForChat(page)
  }

  await expect(scheduler).not.toHaveURL(/login/)
  await scheduler.evaluate(() => void (location.hash = '#/contacts'))
  const contacts = scheduler.getByRole('checkbox')
  await expect(contacts).toHaveCount(20)
  await button(scheduler, '发消息').click()
  await expect(scheduler.getByText('请选择联系人')).toBeVisible()
  await expect(scheduler.getByRole('dialog')).toBeHidden()

  // The response to the first search arrives last.
  const users = await server.records<{ name: string; mobileNo: string }>('users')
  const getName = (role: DemoRole) => users.find(({ mobileNo }) => mobileNo === demoMobileNo(role))?.name ?? ''
  await server.fail({ path: '/user/api/v1/user/kro-user-list', blocked: true, times: 1 })
  const search = scheduler.getByPlaceholder('联系人')
  await search.fill(getName('pump'))
  await server.waitForFaults()
  await search.fill(getName('driver'))
  await expect(scheduler.getByRole('checkbox', { name: getName('driver') })).toBeVisible()
  await expect(contacts).toHaveCount(1)
  await server.clearFaultsAfterUse()
  await scheduler.waitForTimeout(500)
  await expect(scheduler.getByRole('checkbox', { name: getName('driver') })).toBeVisible()

  await button(scheduler, '清除').click()
  await expect(contacts).toHaveCount(20)
  for (const role of ['driver', 'pump'] as const) {
    await scheduler.getByRole('checkbox', { name: getName(role), exact: true }).check()
  }
  await button(scheduler, '发消息').click()
  await button(scheduler, '确认').click()
  await expect(scheduler.getByText('请输入正确的群聊名称')).toBeVisible()
  await scheduler.getByPlaceholder('请输入群聊名称').fill('一期浇筑')
  await button(scheduler, '确认').click()
  await expect(scheduler).toHaveURL(/groupchat/)
  await expect(scheduler.getByRole('heading', { name: '一期浇筑' })).toBeVisible()
  await expect(driver.getByText('一期浇筑')).toBeVisible()
})
