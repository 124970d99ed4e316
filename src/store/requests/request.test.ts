import { describe, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { ApiEndpoints } from '@/config/endpoints'
import { signInAs, useShell } from '@/testing/shell'
import { useBusy } from '@/ui/useBusy'
import { AppBus } from '../appBus'
import { useAppStore } from '../modules/app'
import { useLoginStore } from '../modules/login'
import { useOrderStore } from '../modules/order'
import { useParamStore } from '../modules/param'
import { pqeRequest } from './pqeRequest'
import { resetStateStore } from '../session'
import { request, RequestError } from './request'
import { asUnasked } from './underWay'
import { Abandoned, leaveScreen } from './waiting'

const server = useLocalServer()
const opened = useShell()

describe('a request', () => {
  it('that outlives its session changes nothing and tells nobody, whatever its end', async () => {
    await signInAs('scheduler', server)
    const answered = useParamStore().fetchConfig({ data: { filter: { code: ['order'], key: [] } } })
    server.fail({ path: '/base/api/v1/grades/list', status: 400, message: 'late' })
    const refused = request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    resetStateStore()

    await expect(answered).rejects.toThrow(Abandoned)
    await expect(refused).rejects.toThrow(Abandoned)
    expect(useParamStore().getConfig).toEqual([])
    expect(useAppStore().getSnackBar.visible).toBe(false)
  })

  it.each([
    ['account login from other device', 400, '您的帐号已经在其他设备登录'],
    ['token is expired by 2h3m', 400, '当前登录无效!'],
    ['Authorization Required', 401, '当前登录无效!'],
    ['', 401, '当前登录无效!'],
  ])('refused with "%s" and %i ends the session in the words of the sign-in', async (message, status, text) => {
    await signInAs('scheduler', server)
    server.fail({ path: '/base/api/v1/grades/list', message, status })
    const asked = [1, 2].map(() => request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' }))
    await Promise.allSettled(asked)
    expect([opened, useAppStore().getSnackBar.text, useLoginStore().getUserToken]).toEqual([
      ['pwdlogin'],
      text,
      undefined,
    ])
  })

  it('to a pqe service, too, ends the session when the user is refused', async () => {
    await signInAs('scheduler', server)
    server.world.sessions.clear()
    const asked = pqeRequest({}, { url: ApiEndpoints.PQE_PURCHASE_DEMAND_LIST_URL, prefix: 'purchase:' })
    await expect(asked).rejects.toThrow(Abandoned)
    expect([opened, useAppStore().getSnackBar.text]).toEqual([['pwdlogin'], '您的帐号已经在其他设备登录'])
  })

  it('that nobody has tapped for tells of the end once and leaves the rest to the next tap', async () => {
    const { id } = await signInAs('scheduler', server)
    server.world.sessions.clear()
    const ask = () => request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    await expect(asUnasked(ask)).rejects.toThrow(RequestError)
    expect([opened, useLoginStore().getUserId]).toEqual([[], id])
    expect(useAppStore().getSnackBar).toMatchObject({ visible: true, text: '您的帐号已经在其他设备登录' })
    useAppStore().setSnackBar({ value: { visible: false } })
    await expect(asUnasked(ask)).rejects.toThrow(RequestError)
    expect(useAppStore().getSnackBar.visible).toBe(false)

    await expect(ask()).rejects.toThrow(Abandoned)
    expect([opened, useAppStore().getSnackBar.visible]).toEqual([['pwdlogin'], true])
  })

  it('that repeats by itself tells of each failure once, until it is answered', async () => {
    await signInAs('scheduler', server)
    const path = '/base/api/v1/grades/list'
    const ask = (page: number) => request({ data: { page } }, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    async function tells(act: () => Promise<unknown>) {
      useAppStore().setSnackBar({ value: { visible: false } })
      await act().catch(() => undefined)
      return useAppStore().getSnackBar.visible
    }
    const repeat = (page: number) => tells(() => asUnasked(() => ask(page)))
    server.fail({ path, message: 'out of order', times: 5 })
    expect([await repeat(1), await repeat(1), await repeat(2), await repeat(1)]).toEqual([true, false, true, false])
    expect(await tells(() => ask(1))).toBe(true)
    expect(await repeat(1)).toBe(false)
    server.fail({ path, message: 'out of order' })
    expect([await repeat(1), await repeat(2)]).toEqual([true, false])
    // What a poll asks after its first answer repeats, too.
    expect(
      await tells(() =>
        asUnasked(() =>
          useParamStore()
            .fetchConfig({})
            .then(() => ask(2)),
        ),
      ),
    ).toBe(false)
  })

  it.each<[string, (ask: () => Promise<unknown>) => Promise<unknown>]>([
    ['has tapped for', (ask) => useBusy().run(ask)],
    [
      'has opened a screen for',
      (ask) => {
        leaveScreen()
        return ask()
      },
    ],
  ])('that the user %s is told of, though a poll is under way', async (_, act) => {
    await signInAs('scheduler', server)
    const ask = () => request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    server.fail({ path: '/base/api/v1/grades/list', message: 'out of order', times: 2 })
    await expect(asUnasked(ask)).rejects.toThrow()
    useAppStore().setSnackBar({ value: { visible: false } })
    let end = () => {}
    const poll = asUnasked(() => new Promise<void>((go) => (end = go)))
    await expect(act(ask)).rejects.toThrow()
    expect(useAppStore().getSnackBar.visible).toBe(true)
    end()
    await poll
  })

  it('that repeats on a dead line reminds its user that what he sees grows old', async () => {
    await signInAs('scheduler', server)
    vi.useFakeTimers({ toFake: ['Date'] })
    const tells = async (fault: object) => {
      useAppStore().setSnackBar({ value: { visible: false } })
      server.fail({ path: '/base/api/v1/grades/list', times: 1, ...fault })
      await asUnasked(() => request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })).catch(() => undefined)
      return useAppStore().getSnackBar.visible
    }
    for (const [fault, reminds] of [
      [{ status: 504 }, true],
      [{ message: 'out of order' }, false],
    ] as const) {
      vi.setSystemTime(Date.now() + 3_600_000)
      await tells(fault)
      expect(await tells(fault)).toBe(false)
      vi.setSystemTime(Date.now() + 11 * 60_000)
      expect(await tells(fault)).toBe(reminds)
    }
    vi.useRealTimers()
  })

  it('refused because of what was typed leaves the session alone', async () => {
    const { id } = await signInAs('driver', server)
    server.fail({ path: '/user/api/v1/users', message: 'incorrect Username or Password' })
    await expect(
      useLoginStore().updateUserPwd({ id, data: { oldPassword: 'wrong', password: '', unlockCode: '' } }),
    ).rejects.toThrow()
    expect([opened, useLoginStore().getUserId]).toEqual([[], id])
  })

  it('without a connection gives way to the error page only while the client starts', async () => {
    await signInAs('scheduler', server)
    server.fail({ path: '/base/api/v1/grades/list', lost: true })
    const ask = () => request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
    AppBus.vm.openRoute('orderlist')
    await expect(ask()).rejects.toThrow('Network Error')
    expect([opened, useAppStore().getSnackBar.text]).toEqual([['orderlist'], '网络异常,请检查网络'])

    AppBus.vm.openRoute('root')
    await expect(ask()).rejects.toThrow('Network Error')
    expect(opened).toEqual(['orderlist', 'root', 'networkerror'])
  })

  it('reads what a server writes as null as missing, also where it was known before', async () => {
    await signInAs('scheduler', server)
    const orders = useOrderStore()
    await orders.fetchOrdersForRefresh({})
    const row = orders.getAllOrder.find(({ arrangeTime }) => arrangeTime)
    Object.assign(server.world.orders.find(row?.taskID) ?? {}, { arrangeTime: null })
    await orders.refreshOrder({ id: row?.taskID })
    expect(row).toMatchObject({ state: expect.any(String), arrangeTime: undefined })

    server.fail({ path: '/base/api/v1/grades/list', status: 200, data: null })
    const { data } = await request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:', reads: 'rows' })
    expect(data).toEqual([])
  })

  it.each([
    ['rows', ApiEndpoints.TENANT_INFO_BY_TOKEN_URL],
    ['record', ApiEndpoints.CAR_URL],
  ] as const)('whose reply has no %s fails like a refusal', async (reads, url) => {
    await signInAs('scheduler', server)
    const reply = request({}, { url, prefix: 'car:', reads })
    await expect(reply).rejects.toThrow(RequestError)
    expect(useAppStore().getSnackBar).toMatchObject({ visible: true, text: '未能解析的错误' })
  })
})
