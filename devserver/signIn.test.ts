import axios, { AxiosError } from 'axios'
import { expect, test } from 'vitest'
import { demoMobileNo, DEMO_PASSWORD, DEMO_UNLOCK_CODE } from './accounts'
import { useLocalServer } from './testing'
import { HOME_PLANT, SECOND_PLANT } from './world/seed/tenants'

const server = useLocalServer()
const scheduler = demoMobileNo('scheduler')

interface TokenReply {
  token: string
  expire: string
  tenants: { tid: string }[]
}

async function requestToken(body: object, token = ''): Promise<TokenReply> {
  const headers = token ? { Authorization: `Bearer ${token}` } : {}
  return (await axios.post<TokenReply>('/user/api/v1/auth/token/new', body, { headers })).data
}

/** Returns "ok" or the error message. */
async function getOutcome(request: Promise<unknown>): Promise<string> {
  try {
    await request
    return 'ok'
  } catch (error) {
    if (error instanceof AxiosError && error.response) return error.response.data.message
    throw error
  }
}

const signInWithPassword = (password: string, unlockCode = ''): Promise<string> =>
  getOutcome(requestToken({ username: scheduler, password, unlockCode, tid: '' }))
const requestCurrentUser = (token: string): Promise<string> =>
  getOutcome(axios.get('/user/api/v1/current-token-user/new', { headers: { Authorization: `Bearer ${token}` } }))

test('five wrong passwords lock an account until the unlock code is entered', async () => {
  for (let attempt = 1; attempt < 5; attempt += 1) {
    expect(await signInWithPassword('wrong')).toBe('incorrect Username or Password')
  }
  expect(await signInWithPassword('wrong')).toBe('incorrect Username or Password. the user account has been locked')
  expect(await signInWithPassword(DEMO_PASSWORD)).toBe('the user account has been locked, please input unlockCode')
  expect(await signInWithPassword(DEMO_PASSWORD, 'guess')).toBe('unlock code error')
  expect(await signInWithPassword('wrong', DEMO_UNLOCK_CODE)).toBe('incorrect Username or Password')
  expect(await signInWithPassword(DEMO_PASSWORD, DEMO_UNLOCK_CODE)).toBe('ok')
  expect(await signInWithPassword(DEMO_PASSWORD)).toBe('ok')
})

test('the lock of an account without an unlock code expires', async () => {
  const id = server.world.users.rows.find(({ mobileNo }) => mobileNo === scheduler)?.id ?? ''
  server.world.credentials.remove(id)
  server.world.credentials.set(id, DEMO_PASSWORD)
  for (let attempt = 1; attempt <= 5; attempt += 1) await signInWithPassword('wrong')
  expect(await signInWithPassword(DEMO_PASSWORD)).toBe('the user account has been locked, remain minutes30')
  server.world.clock.advance(31 * 60_000)
  expect(await signInWithPassword(DEMO_PASSWORD)).toBe('ok')
})

test('an SMS code can be requested again after one minute and is valid for ten minutes', async () => {
  const requestCode = (mobileNo = scheduler): Promise<string> =>
    getOutcome(axios.post('/user/api/v1/auth/vcode/new', { mobileNo }))
  const getSentCode = async (): Promise<string> => (await axios.get(`/__test__/sms/${scheduler}`)).data.code
  const signInWithCode = (vcode: string): Promise<string> =>
    getOutcome(requestToken({ username: scheduler, password: '', vcode, tid: '' }))

  expect(await requestCode('13999999999')).toBe('not found')
  expect(await requestCode()).toBe('ok')
  const first = await getSentCode()
  expect(await requestCode()).toBe('to receive a new code, wait at least 60 seconds')
  expect(await signInWithCode('000000')).toBe('verification code error')
  expect(await signInWithCode(first)).toBe('ok')
  server.world.clock.advance(600_001)
  expect(await signInWithCode(first)).toBe('verification code error')
  expect(await requestCode()).toBe('ok')
  expect(await signInWithCode(await getSentCode())).toBe('ok')
})

test('a new token replaces the old one, and expires', async () => {
  const oldToken = await server.signIn(scheduler)
  expect(await requestCurrentUser(oldToken)).toBe('ok')
  const { token, expire } = await requestToken({ tid: HOME_PLANT, clientType: 'APP' }, oldToken)
  expect(await requestCurrentUser(oldToken)).toBe('account login from other device')
  expect(await requestCurrentUser(token)).toBe('ok')
  expect(expire).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\+08:00$/)
  server.world.clock.set(expire)
  expect(await requestCurrentUser(token)).toBe('token is expired')
  expect(await requestCurrentUser('')).toBe('token is expired')
})

test('a user can open only their own plants, and sees only the data of the current one', async () => {
  const { token, tenants } = await requestToken({ username: demoMobileNo('severalPlants'), password: DEMO_PASSWORD })
  expect(tenants).toHaveLength(3)
  const second = await requestToken({ tid: SECOND_PLANT }, token)
  const lines = await axios.get('/base/api/v1/rmcplants', { headers: { Authorization: `Bearer ${second.token}` } })
  expect(lines.data.data).toMatchObject([{ tid: SECOND_PLANT, name: '钱江1号线' }])
  expect(await getOutcome(requestToken({ tid: 'plant0005' }, second.token))).toBe('tenant access denied')
})
