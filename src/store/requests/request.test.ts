import { describe, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { ApiEndpoints } from '@/config/endpoints'
import { signInAs, useTestStore } from '@/testing/testStore'
import { AppBus } from '../appBus'
import { useAppStore } from '../modules/app'
import { useFileStore } from '../modules/file'
import { useLoginStore } from '../modules/login'
import { useOrderStore } from '../modules/order'
import { useParamStore } from '../modules/param'
import { pqeRequest } from './pqeRequest'
import { resetStateStore } from '../session/session'
import { request } from './request'
import { RequestError } from './requestError'
import { trackChange } from './inFlight'
import { Abandoned, leaveScreen } from './context'

const server = useLocalServer()
const opened = useTestStore()

describe('a request', () => {
  it('changes nothing and shows no error if its session ends before the response arrives', async () => {
    await signInAs('scheduler', server)
    const late = useParamStore().fetchConfig({ data: { filter: { code: ['order'], key: [] } } })
    server.fail({ path: '/base/api/v1/grades/list', status: 400, message: 'late' })
    const refused = request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    resetStateStore()

    await expect(late).rejects.toThrow(Abandoned)
    await expect(refused).rejects.toThrow(Abandoned)
    expect(useParamStore().getConfig).toEqual([])
    expect(useAppStore().getSnackBar.visible).toBe(false)
  })

  it('is aborted and sent again when a change ends while it is in flight', async () => {
    await signInAs('scheduler', server)
    server.fail({ path: '/base/api/v1/grades/list', blocked: true, times: 1 })
    const reply = request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    trackChange(Promise.resolve())
    await expect(reply).resolves.toHaveProperty('data')
  })

  it('is not repeated when a photo has been uploaded while it is in flight', async () => {
    await signInAs('scheduler', server)
    server.fail({ path: '/base/api/v1/grades/list', delay: 200, times: 1 })
    const reply = request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    const formdata = new FormData()
    formdata.append('file[]', new File(['picture'], 'image.jpg', { type: 'image/jpeg' }))
    await useFileStore().putFs({ token: undefined, formdata })
    await reply
    expect(server.requests().filter(({ path }) => path.endsWith('/grades/list'))).toHaveLength(1)
  })

  it.each([
    ['account login from other device', 400, '您的帐号已经在其他设备登录'],
    ['token is expired by 2h3m', 400, '当前登录无效!'],
    ['Authorization Required', 401, '当前登录无效!'],
    ['', 401, '当前登录无效!'],
    ['user not found', 401, '没有找到该用户'],
  ])('refused with "%s" and status %i ends the session and shows why', async (message, status, text) => {
    await signInAs('scheduler', server)
    server.fail({ path: '/', message, status })
    const replies = [1, 2].map(() => request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' }))
    await Promise.allSettled(replies)
    expect([opened, useAppStore().getSnackBar.text, useLoginStore().getUserToken]).toEqual([
      ['pwdlogin'],
      text,
      undefined,
    ])
  })

  it.each([
    ['access denied', {}],
    ['speech key expired', {}],
    ['speech key expired', { lost: true }],
  ])(
    'refused with status 401 and "%s" keeps the session unless the user service also refuses the token: %o',
    async (message, fault) => {
      const { id } = await signInAs('scheduler', server)
      server.fail({ path: '/base/api/v1/grades/list', message, status: 401 })
      server.fail({ path: '/user/api/v1/current-token-user', ...fault })
      await expect(request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })).rejects.toThrow('401')
      expect([opened, useAppStore().getSnackBar.text, useLoginStore().getUserId]).toEqual([[], message, id])
    },
  )

  it('to a pqe service also ends the session when the token is refused', async () => {
    await signInAs('scheduler', server)
    server.world.sessions.clear()
    const reply = pqeRequest({}, { url: ApiEndpoints.PQE_PURCHASE_DEMAND_LIST_URL, prefix: 'purchase:' })
    await expect(reply).rejects.toThrow(Abandoned)
    expect([opened, useAppStore().getSnackBar.text]).toEqual([['pwdlogin'], '您的帐号已经在其他设备登录'])
  })

  it('that polls shows the same error again only after ten minutes or a user interaction', async () => {
    await signInAs('scheduler', server)
    vi.useFakeTimers({ toFake: ['Date'] })
    async function isErrorShown(page = 1) {
      useAppStore().setSnackBar({ value: { visible: false } })
      await request({ data: { page } }, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' }).catch(() => undefined)
      return useAppStore().getSnackBar.visible
    }
    server.fail({ path: '/base/api/v1/grades/list', message: 'out of order' })
    expect([await isErrorShown(), await isErrorShown(), await isErrorShown(2), await isErrorShown()]).toEqual([
      true,
      false,
      true,
      false,
    ])
    window.dispatchEvent(new Event('pointerdown'))
    expect([await isErrorShown(), await isErrorShown()]).toEqual([true, false])
    vi.setSystemTime(Date.now() + 11 * 60_000)
    expect([await isErrorShown(), await isErrorShown()]).toEqual([true, false])
    vi.useRealTimers()
  })

  it('refused because of wrong input keeps the session', async () => {
    const { id } = await signInAs('driver', server)
    server.fail({ path: '/user/api/v1/users', message: 'incorrect Username or Password' })
    await expect(
      useLoginStore().updateUserPwd({ id, data: { oldPassword: 'wrong', password: '', unlockCode: '' } }),
    ).rejects.toThrow()
    expect([opened, useLoginStore().getUserId]).toEqual([[], id])
  })

  it('without a connection opens the network error screen only during startup', async () => {
    await signInAs('scheduler', server)
    server.fail({ path: '/base/api/v1/grades/list', lost: true })
    const send = () => request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    AppBus.vm.openRoute('orderlist')
    await expect(send()).rejects.toThrow('Network Error')
    expect([opened, useAppStore().getSnackBar.text]).toEqual([['orderlist'], '网络异常,请检查网络'])

    AppBus.vm.openRoute('root')
    leaveScreen()
    await expect(send()).rejects.toThrow('Network Error')
    expect(opened).toEqual(['orderlist', 'root', 'networkerror'])
  })

  it('treats null in the response as missing, and clears the old value', async () => {
    await signInAs('scheduler', server)
    const orders = useOrderStore()
    await orders.fetchOrdersForRefresh({})
    const row = orders.getAllOrder.find(({ arrangeTime }) => arrangeTime)
    Object.assign(server.world.orders.find(row?.taskID) ?? {}, { arrangeTime: null })
    await orders.refreshOrder({ id: row?.taskID })
    expect(row).toMatchObject({ state: expect.any(String), arrangeTime: undefined })

    server.fail({ path: '/base/api/v1/grades/list', status: 200, data: null })
    const { data } = await request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:', expects: 'rows' })
    expect(data).toEqual([])
  })

  it.each([
    ['rows', ApiEndpoints.TENANT_INFO_BY_TOKEN_URL],
    ['record', ApiEndpoints.CAR_URL],
  ] as const)('fails with an error message if the response has no %s', async (expects, url) => {
    await signInAs('scheduler', server)
    const reply = request({}, { url, prefix: 'car:', expects })
    await expect(reply).rejects.toThrow(RequestError)
    expect(useAppStore().getSnackBar).toMatchObject({ visible: true, text: '未能解析的错误' })
  })
})
