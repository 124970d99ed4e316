import { expect, test } from 'vitest'
import { demoMobileNo, DEMO_PASSWORD } from './accounts'
import { createClient, useLocalServer } from './testing'
import { HOME_PLANT } from './world/seed/tenants'

const server = useLocalServer()

test('a new user can register, apply to a plant, change the password and delete the account', async () => {
  const mobileNo = '13912345678'
  const anonymous = createClient('')
  const requestCode = async (): Promise<string> => {
    server.world.clock.advance(60_000)
    await anonymous('post', '/user/api/v1/auth/vcode-for-mobileno/new', { mobileNo })
    return (await anonymous('get', `/__test__/sms/${mobileNo}`)).code
  }
  const accountExists = async (): Promise<boolean> =>
    (await anonymous('post', '/user/api/v1/auth/actions/check-exist/new', { mobileNo })).data

  expect(await accountExists()).toBe(false)
  const account = { mobileNo, name: '林新', password: DEMO_PASSWORD, vcode: 'wrong' }
  expect(await anonymous('put', '/user/api/v1/auth/new', account)).toBe('verification code error')
  await anonymous('put', '/user/api/v1/auth/new', { ...account, vcode: await requestCode() })
  expect(await accountExists()).toBe(true)

  const jobs = await anonymous('get', '/user/api/v1/auth/register', { tid: HOME_PLANT, type: 'sajt_customer' })
  const application = { tid: HOME_PLANT, mobileNo, name: '林新', appJobSid: jobs.data[0].sid, detail: '{}' }
  await anonymous('post', '/user/api/v1/auth/register', application)
  expect(await anonymous('post', '/user/api/v1/auth/register', application)).toBe(
    'this mobile has initiated an application',
  )

  const client = createClient(await server.signIn(mobileNo))
  expect(await client('get', `/user/api/v1/auth/user-register/${mobileNo}`)).toMatchObject({
    data: [{ tenantName: '湘湖混凝土有限公司', job: '施工经理', state: 'pending' }],
  })
  expect(await client('get', `/user/api/v1/auth/user-register/${demoMobileNo('boss')}`)).toBe('access denied')
  server.world.clock.advance(4 * 60_000)
  expect((await client('get', `/user/api/v1/auth/user-register/${mobileNo}`)).data[0].state).toBe('passed')
  expect(server.world.users.rows.find((user) => user.mobileNo === mobileNo)?.tids).toEqual([HOME_PLANT])

  const { id } = (await client('get', '/user/api/v1/current-token-user/new')).data
  const passwordUrl = `/user/api/v1/users/${id}/actions/update-password/new`
  expect(await client('put', passwordUrl, { oldPassword: 'wrong', password: 'x' })).toBe(
    'incorrect Username or Password',
  )
  await client('put', passwordUrl, { vcode: await requestCode(), password: 'changed' })
  await expect(server.signIn(mobileNo)).rejects.toThrow('incorrect Username or Password')

  await client('delete', '/user/api/v1/auth/account', { mobileNo, vcode: await requestCode() })
  expect(await accountExists()).toBe(false)
  expect(await client('get', '/user/api/v1/current-token-user/new')).toBe('account not found')
})

test('a user can change and read only their own records', async () => {
  const client = createClient(await server.signIn(demoMobileNo('driver')))
  const { id } = (await client('get', '/user/api/v1/current-token-user/new')).data
  expect(await client('put', `/user/api/v1/users/${id}`, { mobileNo: '13711112222', rights: ['x'] })).toEqual({
    mobileNo: '13711112222',
  })
  expect(await client('put', `/user/api/v1/users/${id}`, { mobileNo: demoMobileNo('boss') })).toBe(
    'mobile number already exists',
  )
  for (const url of ['/user/api/v1/users/user0001', '/user/api/v1/user/user-sign/user0001']) {
    expect(await client('put', url, { mobileNo: '1', sign: 'x' })).toBe('access denied')
  }
  expect(await client('get', '/ibase/api/v1/prd-task-msg/user-message/user0001')).toBe('access denied')
})

test('a message can be processed only once, and a report can be cancelled only by its sender', async () => {
  const client = createClient(await server.signIn(demoMobileNo('customer')))
  const { id, name } = (await client('get', '/user/api/v1/current-token-user/new')).data
  const getUnread = () =>
    client('get', `/ibase/api/v1/prd-task-msg/user-message/${id}`, {
      limit: 1,
      filter: JSON.stringify({ state: ['ptms_new'] }),
      rolegroup: 'customer',
    })
  const { data, total } = await getUnread()
  expect([data.length, total > 1]).toEqual([1, true])
  const processUrl = `/ibase/api/v1/prd-task-msg/process/${data[0].taskMsgID}`
  expect((await client('put', processUrl)).data).toMatchObject({ state: 'ptms_processed', processorName: name })
  expect(await client('put', processUrl)).toBe('order message has been processed')
  expect((await getUnread()).total).toBe(total - 1)
  await client('put', `/bills/api/v1/prd-task-msg-batch-ignore/user/${id}`)
  expect((await getUnread()).total).toBe(0)

  await client('post', '/bills/api/v1/prd-task-msg', { type: 'report_apply_cancel', taskID: 'order1', senderID: 'x' })
  const reports = await client('get', `/ibase/api/v1/prd-task-msg/user-report/${id}`, { keyword: 'order1' })
  expect(reports).toMatchObject({ total: 1, data: [{ senderID: id, taskID: 'order1', state: 'ptms_new' }] })
  const cancelUrl = `/ibase/api/v1/prd-task-msg/cancel/${reports.data[0].taskMsgID}`
  expect(await createClient(await server.signIn(demoMobileNo('driver')))('put', cancelUrl)).toBe('access denied')
  expect((await client('put', cancelUrl, { processRemark: '' })).data.state).toBe('ptms_cancelled')
})
