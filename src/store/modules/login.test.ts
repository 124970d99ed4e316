import { describe, expect, it } from 'vitest'
import { demoMobileNo, DEMO_PASSWORD } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import { useEdition } from '@/testing/edition'
import { signInAs, useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { useAppStore } from './app'
import { useLoginStore } from './login'
import { useOrderStore } from './order'
import { useRightStore } from './right'
import type { AccountToken } from '../records/account'
import { endSession } from '../session/endSession'

const server = useLocalServer()
const opened = useTestStore()
const TOKEN_PATH = '/user/api/v1/auth/token/new'

function setRights(rights: string[] | undefined) {
  const login = useLoginStore()
  login.setUserInfo({ value: { data: { id: '1', name: '', mobileNo: '', rights } } })
  return login
}

describe('role groups', () => {
  it('follow the order of the rights without duplicates, and contain only what the rights allow', () => {
    const login = setRights(['pump-login', 'driver-login', 'pump-login', 'pump-login.pump-manage', 'unknown'])
    expect(login.getUserRoleGroups.map(({ name }) => name)).toEqual(['pump', 'driver'])
    expect(login.getUserRoleGroup?.bottomNavs.map(({ name }) => name)).toEqual(['首页', '泵送派单', '消息', '我的'])
    expect(login.getUserRoleGroup?.homepage_contents).toEqual([])
  })

  it('include a current one: the last selected if the user still has it, otherwise the first', () => {
    LocalStore.set('roleGroup', 'driver')
    expect(setRights(['pump-login', 'driver-login']).getUserRoleGroup?.name).toBe('driver')
    expect(setRights(['pump-login']).getUserRoleGroup?.name).toBe('pump')
    expect(setRights([]).getUserRoleGroup).toBeUndefined()
  })

  it('keep search filters but no records when the user switches between them', () => {
    const login = setRights(['pump-login', 'driver-login'])
    const orders = useOrderStore()
    const search = { ...orders.getOrderSearchData, sale: { ...orders.getOrderSearchData.sale, keyword: '三号楼' } }
    orders.setOrderSearchData(search)
    orders.setOrderOID({ taskID: 'o1' })
    login.setUserRoleGroup('driver')
    expect([orders.getOrderSearchData.sale.keyword, orders.getOrderOID]).toEqual(['三号楼', undefined])
  })

  it('consist only of zelTest for all users of the zel editions', () => {
    useEdition('zel')
    expect(setRights([]).getUserRoleGroups.map(({ name }) => name)).toEqual(['zelTest'])
    expect(setRights(undefined).getUserRoleGroups).toEqual([])
  })

  it('replace the group marker in names of rights, and lose the right to submit orders when it is disabled', () => {
    setRights(['construction-login', 'construction-login.add-order'])
    const rights = useRightStore()
    const checkRights = () =>
      ['%group-login%.add-order', 'construction-login.add-order', 'Construction-login'].map(rights.judgeHasRight)
    expect(checkRights()).toEqual([true, true, false])
    rights.setNoOrderSubmitCustomerButtonRights()
    expect(checkRights()).toEqual([false, false, false])
  })
})

describe('sign-in', () => {
  const tenants = [
    { tid: 't1', name: '一站' },
    { tid: 't2', name: '二站' },
  ]
  it.each([
    ['the selected plant', tenants, 't2', 't2', '二站'],
    ['the only plant', tenants.slice(0, 1), '', 't1', '一站'],
    ['no plant if there are several', tenants, '', '', ''],
  ])('saves %s', (_, available, selected, tid, tname) => {
    const login = useLoginStore()
    const value: AccountToken = { token: 'x', expire: '2030-01-01T00:00:00+08:00', accountOID: 'a', tenants: available }
    login.setLoginSuccess({ value })
    login.setUserTenantID({ value: selected })
    expect([LocalStore.get('tid'), LocalStore.get('tname'), LocalStore.get('token')]).toEqual([tid, tname, 'x'])
  })

  it('shows the reason and removes all data of the previous user if it is rejected', async () => {
    await signInAs('customer', server)
    LocalStore.set('tid', 't1')
    const data = { username: demoMobileNo('customer'), password: 'wrong', tid: '' }
    await expect(useLoginStore().fetchAuthToken({ data })).rejects.toThrow()
    expect(useAppStore().getSnackBar).toMatchObject({ visible: true, color: 'error' })
    expect(useLoginStore().getUserInfo).toBeUndefined()
    expect(LocalStore.get('tid')).toBeNull()
    expect(opened).toEqual(['pwdlogin'])
  })

  it('stays on the login page if there is no connection', async () => {
    server.fail({ path: TOKEN_PATH, lost: true })
    await expect(useLoginStore().fetchAuthToken({ data: {} })).rejects.toThrow('Network Error')
    expect(opened).toEqual(['pwdlogin'])
    expect(useAppStore().getSnackBar.text).toBe('网络异常,请检查网络')
  })

  it.each([
    ['another device has signed in', { status: 400, message: 'account login from other device' }, 'pwdlogin'],
    ['the server fails', { status: 500, message: 'out of memory' }, 'networkerror'],
  ] as const)(
    'opens the login page or the error page if the token cannot be renewed because %s',
    async (_, fault, route) => {
      LocalStore.set('token', await server.signIn(demoMobileNo('scheduler')))
      const renew = () => useLoginStore().refreshAuthToken({ data: { tid: 'x' } })
      server.fail({ path: TOKEN_PATH, ...fault })
      await expect(renew()).rejects.toThrow()
      expect(opened).toEqual([route])
    },
  )

  it.each([
    ['登录已过期，请重新登录', 'the response to its renewal was lost', { lost: true, processed: true }],
    ['您的帐号已经在其他设备登录', 'the user has signed in on another device', { message: 'out of memory' }],
  ])('ends with the message "%s" if %s', async (text, _, fault) => {
    LocalStore.set('token', await server.signIn(demoMobileNo('scheduler')))
    const renew = () => useLoginStore().refreshAuthToken({ data: { tid: '' } })
    server.fail({ path: TOKEN_PATH, times: 1, ...fault })
    await expect(renew()).rejects.toThrow()
    if (!('lost' in fault)) await server.signIn(demoMobileNo('scheduler'))
    await expect(renew()).rejects.toThrow()
    expect(useAppStore().getSnackBar).toMatchObject({ text, visible: true, untilTap: true })
  })

  it('shows no network error if the session ends while a rejected token is being checked', async () => {
    LocalStore.set('token', await server.signIn(demoMobileNo('scheduler')))
    server.fail({ path: TOKEN_PATH, status: 401, message: 'key expired' })
    server.fail({ path: '/user/api/v1/current-token-user', delay: 200 })
    const renewed = useLoginStore().refreshAuthToken({ data: { tid: 'x' } })
    await expect.poll(() => server.requests().at(-1)?.path).toContain('current-token-user')
    endSession()
    await expect(renewed).rejects.toThrow()
    expect([opened, useAppStore().getSnackBar.visible]).toEqual([['pwdlogin'], false])
  })

  it('keeps the saved token if a proxy responds instead of the server', async () => {
    const token = await server.signIn(demoMobileNo('scheduler'))
    LocalStore.set('token', token)
    server.fail({ path: TOKEN_PATH, status: 200, message: 'maintenance' })
    const renewed = useLoginStore().refreshAuthToken({ data: { tid: 'x' } })
    await expect(renewed).rejects.toThrow()
    expect([opened, LocalStore.get('token'), useLoginStore().getUserToken]).toEqual([
      ['networkerror'],
      token,
      undefined,
    ])
  })

  it.each([
    ['tenant access denied', [], '无权访问当前厂家，请重新登录'],
    ['out of memory', [], 'out of memory'],
    ['account login from other device', ['pwdlogin'], '您的帐号已经在其他设备登录'],
  ])('that fails with "%s" when the user switches plants opens the screens %j', async (message, routes, text) => {
    const { id } = await signInAs('scheduler', server)
    server.fail({ path: TOKEN_PATH, message })
    await expect(useLoginStore().refreshAuthToken({ data: { tid: 'other' } })).rejects.toThrow()
    expect([opened, useAppStore().getSnackBar.text]).toEqual([routes, text])
    expect(useLoginStore().getUserId).toBe(routes.length ? undefined : id)
  })

  it('is required again if the account has been assigned to a plant in the meantime', async () => {
    LocalStore.set('token', await server.signIn(demoMobileNo('scheduler')))
    const renewed = useLoginStore().refreshAuthToken({ data: { tid: 'TEMP' } })
    await expect(renewed).rejects.toThrow()
    expect(opened).toEqual(['pwdlogin'])
    expect(useAppStore().getSnackBar.visible).toBe(false)
  })

  it('data is updated when the user changes their phone number', async () => {
    const { id } = await signInAs('driver', server)
    await useLoginStore().updateUserPhone({ id, data: { mobileNo: '13900000000', password: DEMO_PASSWORD } })
    expect(useLoginStore().getUserInfo?.mobileNo).toBe('13900000000')
  })
})
