import type { Page } from '@playwright/test'
import { DEMO_PASSWORD, demoMobileNo } from '../devserver/accounts'
import { pathOf } from '../devserver/app'
import { button } from './fields'
import { expect, openApp, test, type Server } from './fixtures'

const openMyPage = (page: Page) => page.getByRole('navigation').getByRole('button', { name: '我的' }).click()
const codeField = (page: Page) => page.getByLabel('验证码', { exact: true })

async function requestCode(page: Page, server: Server, mobileNo: string): Promise<string> {
  await button(page, '获取验证码').click()
  await expect(button(page, /^\d+s后重新发送$/)).toBeDisabled()
  return server.smsCode(mobileNo)
}

async function submitLogin(page: Page, mobileNo: string, password: string): Promise<void> {
  await page.getByLabel('手机号').fill(mobileNo)
  await page.getByLabel('密码', { exact: true }).fill(password)
  await button(page, '登录').click()
}

async function countRequests(server: Server, method: string, path: string): Promise<number> {
  return (await server.requests()).filter((request) => request.method === method && request.path.endsWith(path)).length
}

test('a new user registers, applies to a plant and is accepted', async ({ page, server }) => {
  const mobileNo = '13900000001'
  await openApp(page)
  await button(page, '点击注册').click()
  await page.getByLabel('姓名').fill('新客户')
  await page.getByLabel('手机号').fill(mobileNo)
  const vcode = await requestCode(page, server, mobileNo)
  await expect(page.getByText('短信已发送，请尽快验证')).toBeVisible()
  await expect(codeField(page)).toBeFocused()
  await expect(page.getByText('该项不能为空')).toHaveCount(0)
  await codeField(page).fill('000')
  await page.getByLabel('设置密码').fill('secret-1')
  await page.getByLabel('确认密码').fill('secret-1')
  await button(page, '下一步').click()
  await expect(page.getByText('验证码有误')).toBeVisible()
  await expect(page.getByText('验证码有误')).toBeHidden()

  await codeField(page).fill(vcode)
  await server.fail({ path: '/user/api/v1/auth/new', lost: true })
  await button(page, '下一步').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await server.clearFaultsAfterUse()
  const before = await countRequests(server, 'PUT', '/auth/new')
  await button(page, '下一步').dblclick()
  await expect(page.getByText('创建账号成功，请进一步完善您的信息')).toBeVisible()
  expect(await countRequests(server, 'PUT', '/auth/new')).toBe(before + 1)
  await button(page, '确认').click()

  await button(page, /^施工方/).click()
  // In landscape, the page scrolls down to the button. The next screen must still open at its top.
  await page.setViewportSize({ width: 667, height: 375 })
  await button(page, '下一步').click()
  await expect(button(page, /^浙江省/)).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width: 375, height: 667 })
  await expect(button(page, /^浙江省\s*4个搅拌站$/)).toBeVisible()
  await server.fail({ path: '/user/api/v1/auth/tenants', status: 504 })
  await button(page, /^浙江省/).click()
  await expect(page.getByText('信息加载失败')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '重试').click()
  await page.getByTitle('湘湖站').click()
  await expect(page.getByText('地址：杭州市萧山区湘湖路1188号')).toBeVisible()
  await button(page, '加入搅拌站').click()
  await button(page, '确认').click()
  await expect(page.getByText('该项不能为空')).toBeVisible()
  await page.getByRole('group', { name: '职位' }).getByRole('button').click()
  await button(page, '施工经理').click()
  await page.getByRole('textbox', { name: '负责的工程名称' }).fill('一号楼')
  await server.fail({ path: '/user/api/v1/auth/register', method: 'POST', status: 504, processed: true, times: 1 })
  await button(page, '确认').click()
  await expect(page.getByText('服务器访问异常')).toBeVisible()
  await button(page, '确认').click()
  await button(page, '是').click()
  await expect(page.getByText('该商户已申请，若是新商户只允许同时申请一个')).toBeVisible()
  await server.replace('registrations', [])
  await button(page, '确认').dblclick()
  await expect(page.getByText('提交成功，请耐心等待审核')).toBeVisible()
  await button(page, '确认').click()
  await expect(page.getByLabel('手机号')).toHaveValue(mobileNo)

  await submitLogin(page, mobileNo, 'secret-1')
  await button(page, /^我的申请/).click()
  await expect(page.getByRole('article')).toHaveText(/湘湖混凝土有限公司.*施工经理.*暂未处理.*审核中/)
  await server.advanceTime(4 * 60_000)
  await button(page, '返回').click()
  await button(page, /^我的申请/).click()
  await expect(page.getByRole('article')).toHaveText(/审核通过.*请重新登录后开始使用/)
  await button(page, '返回').click()
  await button(page, /^退出登录/).click()

  await submitLogin(page, mobileNo, 'secret-1')
  await expect(page.getByText('湘湖明珠广场二期工程').first()).toBeVisible()
})

test('registering with the number of an existing account leads to the login page', async ({ page, server }) => {
  await openApp(page)
  await button(page, '点击注册').click()
  await page.getByLabel('姓名').fill('新客户')
  await page.getByLabel('手机号').fill(demoMobileNo('driver'))
  await button(page, '获取验证码').click()
  await expect(page.getByText('如需选择新的搅拌站,请登录后前往我的界面')).toBeVisible()
  await expect(page).toHaveURL(/#\/pwdlogin$/)
  await expect(page.getByRole('textbox', { name: '手机号' })).toHaveValue(demoMobileNo('driver'))
  expect(await countRequests(server, 'POST', '/auth/vcode-for-mobileno/new')).toBe(0)
})

test('a user can switch between their roles and plants, and signing out clears the session', async ({
  page,
  server,
  signIn,
}) => {
  const mobileNo = demoMobileNo('severalPlants')
  const users = await server.records<{ id: string; mobileNo: string }>('users')
  const rights = ['driver-login', 'fleet-login', 'boss_app_login']
  await server.change('users', users.find((user) => user.mobileNo === mobileNo)?.id ?? '', { rights })
  await signIn('severalPlants')
  await page.getByRole('button', { name: /湘湖混凝土有限公司$/ }).click()

  await openMyPage(page)
  await expect(button(page, /^切换当前角色组/)).toContainText('司机端')
  await button(page, /^切换当前角色组/).click()
  await expect(page.getByRole('main').getByRole('button')).toHaveText(['BOSS端', '车队端', '司机端当前角色'])
  await button(page, /车队端/).click()
  await expect(page.getByRole('navigation').getByRole('button')).toHaveText([/首页/, /消息/, /我的/])
  await page.reload()

  await openMyPage(page)
  await expect(button(page, /^切换当前角色组/)).toContainText('车队端')
  await button(page, /^切换当前搅拌站/).click()
  await button(page, /钱江新材搅拌站$/).click()
  await expect(page.getByRole('heading', { name: '钱江新材搅拌站' })).toBeVisible()
  await openMyPage(page)
  await expect(button(page, /^切换当前搅拌站/)).toContainText('钱江新材搅拌站')

  await button(page, /^退出登录/).click()
  await expect(page.getByText('登出成功')).toBeVisible()
  await expect(page.getByLabel('手机号')).toHaveValue(mobileNo)
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('')
  await expect(page.getByRole('navigation')).toBeHidden()
  expect(await page.evaluate(() => [localStorage.token, localStorage.tid])).toEqual([undefined, undefined])

  // Opening a screen by its URL after signing out leads to the login page.
  await Promise.all([page.waitForEvent('load'), page.goto('/#/myinfo')])
  await expect(page.getByLabel('手机号')).toHaveValue(mobileNo)

  await page.getByRole('button', { name: '《隐私政策》' }).click()
  await expect(page.getByText('我们收集您的手机号')).toBeVisible()
})

test('changing a password requires the old one or an SMS code, and the user must sign in again', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('scheduler')
  await openMyPage(page)
  await button(page, /^修改密码/).click()
  await page.getByLabel('旧密码').fill('wrong-one')
  await page.getByLabel('新密码').fill('123456')
  await page.getByLabel('确认密码').fill('secret-2')
  await button(page, '保存新密码').click()
  await expect(page.getByText('密码过于简单，请重新输入')).toBeVisible()
  await page.getByLabel('新密码').fill('secret-2')
  await button(page, '保存新密码').click()
  await expect(page.getByText('密码修改失败原因：手机号或密码错误')).toBeVisible()
  await expect(page.getByText('密码修改失败')).toBeHidden()

  await button(page, '按验证码设置').click()
  await codeField(page).fill(await requestCode(page, server, demoMobileNo('scheduler')))
  await server.fail({ path: '/user/api/v1/users/', lost: true })
  await button(page, '保存新密码').click()
  await expect(page.getByText('没有收到回复，密码可能已经修改')).toBeVisible()
  await server.clearFaultsAfterUse()
  const before = await countRequests(server, 'PUT', '/actions/update-password/new')
  await expect(page.getByText('没有收到回复')).toBeHidden()
  await button(page, '保存新密码').dblclick()
  await expect(page.getByText('修改成功，需要重新登录！')).toBeVisible()
  // The app first sends a request that checks whether the new password is already valid.
  expect(await countRequests(server, 'PUT', '/actions/update-password/new')).toBe(before + 2)
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('')

  await signIn('scheduler', 'secret-2')
  await expect(page.getByRole('navigation')).toBeVisible()
})

test('a user who signed in with an SMS code sets a password and continues to their home screen', async ({
  page,
  server,
}) => {
  const mobileNo = demoMobileNo('scheduler')
  await openApp(page)
  await button(page, '使用验证码登录').click()
  await page.getByLabel('手机号').fill(mobileNo)
  await codeField(page).fill(await requestCode(page, server, mobileNo))
  await button(page, '登录').click()
  await page.getByLabel('密码', { exact: true }).fill('secret-3')
  await page.getByLabel('确认密码').fill('secret-3')
  // Let the code from the sign-in expire.
  await server.advanceTime(11 * 60_000)
  await button(page, '设置').click()
  await expect(page.getByText('密码修改失败原因：验证码错误')).toBeVisible()
  await expect(page.getByText('密码修改失败')).toBeHidden()
  await codeField(page).fill(await requestCode(page, server, mobileNo))
  await button(page, '设置').click()
  await expect(page.getByText('密码设置成功')).toBeVisible()
  await expect(page.getByRole('navigation')).toBeVisible()
})

test('a phone number can be changed unless it is taken, and deleting the account clears its stored data', async ({
  page,
  server,
  signIn,
}) => {
  const mobileNo = '13900000002'
  await signIn('scheduler')
  await openMyPage(page)
  await expect(button(page, /^关于/)).toBeVisible()
  // No role has a button for this screen.
  await page.evaluate(() => (location.hash = '#/updatephone'))
  await page.getByLabel('新手机号').fill(demoMobileNo('driver'))
  await button(page, '修改').click()
  await expect(page.getByText('mobile number already exists')).toBeVisible()
  await page.getByLabel('新手机号').fill(mobileNo)
  await server.fail({ path: '/user/api/v1/users/', lost: true })
  await button(page, '修改').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await server.clearFaultsAfterUse()
  await button(page, '修改').dblclick()
  await expect(page.getByText('修改成功')).toBeVisible()
  await expect(page.getByText(mobileNo)).toBeVisible()

  await button(page, /^关于/).click()
  await button(page, /^账号注销/).click()
  await button(page, '继续注销').click()
  const vcode = await requestCode(page, server, mobileNo)
  await codeField(page).fill('000')
  await button(page, '确认注销').click()
  await expect(page.getByText('验证码错误')).toBeVisible()
  await codeField(page).fill(vcode)
  await server.fail({ path: '/user/api/v1/auth/account', lost: true })
  await button(page, '确认注销').click()
  await expect(page.getByText('网络异常,请检查网络')).toBeVisible()
  await server.clearFaultsAfterUse()
  const before = await countRequests(server, 'DELETE', '/auth/account')
  await button(page, '确认注销').dblclick()
  await expect(page.getByText('账号注销成功！')).toBeVisible()
  expect(await countRequests(server, 'DELETE', '/auth/account')).toBe(before + 1)

  await expect(page.getByLabel('手机号')).toHaveValue('')
  const storedKeys = await page.evaluate(() => Object.keys(localStorage).sort())
  expect(storedKeys).toEqual(['AppVersion', 'deviceUUId', 'isAgreeLicence', 'isUnlockCode', 'phoneNumberHistory'])
  await submitLogin(page, mobileNo, DEMO_PASSWORD)
  await expect(page.getByText('没有找到该用户')).toBeVisible()
})

test('a drawn signature is kept if its upload fails, and is displayed once it is saved', async ({
  page,
  server,
  signIn,
}) => {
  await signIn('scheduler')
  await openMyPage(page)
  await expect(button(page, /^电子签名/)).toContainText('未签名')
  await button(page, /^电子签名/).click()
  await button(page, '创建新的电子签名').click()
  await button(page, '确定').click()
  await expect(page.getByText('签名为空')).toBeVisible()
  await expect(page.getByText('签名为空')).toBeHidden()
  await drawSignature(page)
  await button(page, '确定').click()
  await button(page, '返回').click()
  await button(page, '继续填写').click()

  await server.fail({ path: '/base/api/v1/fs/upload', lost: true })
  await button(page, '保存新的电子签名').click()
  await expect(page.getByText('电子签名上传失败')).toBeVisible()
  await expect(page.getByText('电子签名上传失败')).toBeHidden()
  await server.clearFaultsAfterUse()
  const before = await countRequests(server, 'POST', '/fs/upload')
  await button(page, '保存新的电子签名').dblclick()
  await expect(page.getByText('修改成功！')).toBeVisible()
  await expect(page.getByText('修改成功！')).toBeHidden()
  expect(await countRequests(server, 'POST', '/fs/upload')).toBe(before + 1)

  await button(page, '创建新的电子签名').click()
  await drawSignature(page)
  await button(page, '确定').click()
  await server.fail({ path: pathOf('USER_USER_SIGN_URL'), status: 504, processed: true, times: 1 })
  await button(page, '保存新的电子签名').click()
  await expect(page.getByText('修改成功！')).toBeVisible()
  await expect(page.getByText('修改成功！')).toBeHidden()

  await button(page, '返回').click()
  await expect(button(page, /^电子签名/)).toContainText('已签名')
  await server.fail({ path: '/base/api/v1/fs/files', status: 401, times: 1 })
  await button(page, /^电子签名/).click()
  const picture = page.getByRole('img', { name: '当前电子签名' })
  await expect(picture).toHaveAttribute('src', /\/fs\/files\/sign\//)
  await expect(picture).toHaveJSProperty('naturalWidth', 800)
})

test('clearing the signature pad of a large tablet removes the whole signature', async ({ page, signIn }) => {
  await page.setViewportSize({ width: 1000, height: 1300 })
  await signIn('scheduler')
  await openMyPage(page)
  await page.getByRole('button', { name: /^电子签名/ }).click()
  await button(page, '创建新的电子签名').click()
  const hasStrokes = () =>
    page.getByLabel('签名', { exact: true }).evaluate((pad: HTMLCanvasElement) => {
      const pixels = pad.getContext('2d')?.getImageData(0, 0, pad.width, pad.height).data
      return pixels?.some((value) => value > 0)
    })
  await drawSignature(page)
  expect(await hasStrokes()).toBe(true)
  await button(page, '重置').click()
  expect(await hasStrokes()).toBe(false)
})

/** Draws a diagonal line across the whole pad. */
async function drawSignature(page: Page): Promise<void> {
  const canvas = page.getByLabel('签名', { exact: true })
  // Waits until the sheet has stopped moving.
  await canvas.hover()
  const pad = await canvas.boundingBox()
  if (!pad) throw new Error('the signature pad is not visible')
  await page.mouse.move(pad.x + 20, pad.y + 20)
  await page.mouse.down()
  await page.mouse.move(pad.x + pad.width - 20, pad.y + pad.height - 20, { steps: 20 })
  await page.mouse.up()
}
