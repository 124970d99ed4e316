import { expect, it } from 'vitest'
import { DEMO_PASSWORD, demoMobileNo, type DemoRole } from '@devserver/accounts'
import { useLocalServer } from '@devserver/testing'
import { ApiEndpoints } from '@/config/endpoints'
import { useTestStore } from '@/testing/testStore'
import { LocalStore } from '@/util/localStore'
import { endSession } from './endSession'
import { syncWithOtherTabs } from './syncWithOtherTabs'
import { useLoginStore } from '../modules/login'
import { pqeRequest } from '../requests/pqeRequest'
import { request } from '../requests/request'

const server = useLocalServer()
const openedScreens = useTestStore()

async function signIn(role: DemoRole, password = DEMO_PASSWORD): Promise<void> {
  const login = useLoginStore()
  await login.fetchAuthToken({ data: { username: demoMobileNo(role), password } })
  login.setUserTenantID({ value: '' })
}

/** Gets a new token for the same plant, as the app does at every start. */
async function renew(): Promise<void> {
  const login = useLoginStore()
  const tid = login.getUserTenantID || (LocalStore.get('tid') ?? '')
  await login.refreshAuthToken({ data: { tid } })
  login.setUserTenantID({ value: tid })
}

/** Runs the function as another tab would: with its own store, but the same local storage. */
async function inAnotherTab(work: () => Promise<void>): Promise<void> {
  const login = useLoginStore()
  const state = login.$state
  const savedState = { ...state }
  login.$reset()
  await work()
  Object.assign(state, savedState)
}

it('uses the token that another tab has renewed for the same user', async () => {
  await signIn('scheduler')
  await inAnotherTab(renew)
  await request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
  await inAnotherTab(renew)
  await pqeRequest({}, { url: ApiEndpoints.PQE_PURCHASE_DEMAND_LIST_URL, prefix: 'purchase:' })
  await inAnotherTab(renew)
  await renew()
  expect([openedScreens, useLoginStore().getUserToken]).toEqual([[], LocalStore.get('token')])
  // The sign-in and the four calls of `renew`. The other requests needed no new token.
  expect(server.requests().filter(({ path }) => path.includes('auth/token'))).toHaveLength(5)
})

it('waits for a renewed token that another tab is about to save', async () => {
  await signIn('scheduler')
  const old = LocalStore.get('token') ?? ''
  await inAnotherTab(renew)
  const renewed = LocalStore.get('token') ?? ''
  LocalStore.set('token', old)
  setTimeout(() => LocalStore.set('token', renewed), 100)
  await request({}, { url: ApiEndpoints.GRADES_URL, prefix: 'grades:' })
  expect([openedScreens, useLoginStore().getUserToken]).toEqual([[], renewed])
})

it('signs out when the user signs out in another tab, unless they have signed in there again', async () => {
  const dispatchStorageEvent = (key: string, newValue: string | null) =>
    syncWithOtherTabs(new StorageEvent('storage', { key, newValue }))
  const signOut = () => inAnotherTab(async () => endSession())
  await signIn('scheduler')
  const account = LocalStore.get('accountOID')
  await signOut()
  await inAnotherTab(() => signIn('scheduler'))
  openedScreens.length = 0
  dispatchStorageEvent('signedOut', account)
  dispatchStorageEvent('token', LocalStore.get('token'))
  expect([openedScreens, useLoginStore().getUserToken]).toEqual([[], LocalStore.get('token')])

  // Another user has signed in in a third tab.
  await inAnotherTab(() => signIn('boss'))
  const otherToken = LocalStore.get('token')
  dispatchStorageEvent('signedOut', LocalStore.get('accountOID'))
  expect(openedScreens).toEqual([])
  dispatchStorageEvent('signedOut', account)
  expect([openedScreens, useLoginStore().getUserToken, LocalStore.get('token')]).toEqual([
    ['pwdlogin'],
    undefined,
    otherToken,
  ])
})

it('replaces the saved sign-in of another user only after a successful sign-in', async () => {
  const login = useLoginStore()
  const getSaved = () => ['token', 'accountOID', 'tid'].map(LocalStore.get)
  await signIn('scheduler')
  const account = login.getAccountId
  await inAnotherTab(() => signIn('boss'))
  const otherSignIn = getSaved()

  await renew()
  expect([login.getAccountId, getSaved()]).toEqual([account, otherSignIn])
  endSession()
  await expect(signIn('customer', 'wrong')).rejects.toThrow()
  expect(getSaved()).toEqual(otherSignIn)
  await signIn('customer')
  expect(LocalStore.get('token')).toBe(login.getUserToken)
})
