import { expect, test } from 'vitest'
import { demoMobileNo, DEMO_PASSWORD } from './accounts'
import { as, useLocalServer } from './testing'
import { HOME_PLANT } from './world/seed/tenants'

const server = useLocalServer()

test('a new user can register, apply to a plant, change the password and delete the account', async () => {
  const mobileNo = '13912345678'
  const anybody = as('')
  const newCode = async (): Promise<string> => {
    server.world.clock.advance(60_000)
    await anybody('post', '/user/api/v1/auth/vcode-for-mobileno/new', { mobileNo })
    return (await anybody('get', `/__test__/sms/${mobileNo}`)).code
  }
  const exists = async (): Promise<boolean> =>
    (await anybody('post', '/user/api/v1/auth/actions/check-exist/new', { mobileNo })).data

  expect(await exists()).toBe(false)
  const account = { mobileNo, name: '林新', password: DEMO_PASSWORD, vcode: 'wrong' }
  expect(await anybody('put', '/user/api/v1/auth/new', account)).toBe('verification code error')
  await anybody('put', '/user/api/v1/auth/new', { ...account, vcode: await newCode() })
  expect(await exists()).toBe(true)

  const roles = await anybody('get', '/user/api/v1/auth/register', { tid: HOME_PLANT, type: 'sajt_customer' })
  const application = { tid: HOME_PLANT, mobileNo, name: '林新', appJobSid: roles.data[0].sid, detail: '{}' }
  await anybody('post', '/user/api/v1/auth/register', application)
  expect(await anybody('post', '/user/api/v1/auth/register', application)).toBe(
    'this mobile has initiated an application',
  )

  const own = as(await server.signIn(mobileNo))
  expect(await own('get', `/user/api/v1/auth/user-register/${mobileNo}`)).toMatchObject({
    data: [{ tenantName: '湘湖混凝土有限公司', job: '施工经理', state: 'pending' }],
  })
  expect(await own('get', `/user/api/v1/auth/user-register/${demoMobileNo('boss')}`)).toBe('access denied')
  server.world.clock.advance(4 * 60_000)
  expect((await own('get', `/user/api/v1/auth/user-register/${mobileNo}`)).data[0].state).toBe('passed')
  expect(server.world.users.rows.find((user) => user.mobileNo === mobileNo)?.tids).toEqual([HOME_PLANT])

  const { id } = (await own('get', '/user/api/v1/current-token-user/new')).data
  const password = `/user/api/v1/users/${id}/actions/update-password/new`
  expect(await own('put', password, { oldPassword: 'wrong', password: 'x' })).toBe('incorrect Username or Password')
  await own('put', password, { vcode: await newCode(), password: 'changed' })
  await expect(server.signIn(mobileNo)).rejects.toThrow('incorrect Username or Password')

  await own('delete', '/user/api/v1/auth/account', { mobileNo, vcode: await newCode() })
  expect(await exists()).toBe(false)
  expect(await own('get', '/user/api/v1/current-token-user/new')).toBe('account not found')
})

test('a user can change and read only their own records', async () => {
  const own = as(await server.signIn(demoMobileNo('driver')))
  const { id } = (await own('get', '/user/api/v1/current-token-user/new')).data
  expect(await own('put', `/user/api/v1/users/${id}`, { mobileNo: '13711112222', rights: ['x'] })).toEqual({
    mobileNo: '13711112222',
  })
  expect(await own('put', `/user/api/v1/users/${id}`, { mobileNo: demoMobileNo('boss') })).toBe(
    'mobile number already exists',
  )
  for (const address of ['/user/api/v1/users/user0001', '/user/api/v1/user/user-sign/user0001']) {
    expect(await own('put', address, { mobileNo: '1', sign: 'x' })).toBe('access denied')
  }
  expect(await own('get', '/ibase/api/v1/prd-task-msg/user-message/user0001')).toBe('access denied')
})

test('a message is unread until the user has processed it, which is possible only once', async () => {
  const own = as(await server.signIn(demoMobileNo('customer')))
  const { id, name } = (await own('get', '/user/api/v1/current-token-user/new')).data
  const unread = () =>
    own('get', `/ibase/api/v1/prd-task-msg/user-message/${id}`, {
      limit: 1,
      filter: JSON.stringify({ state: ['ptms_new'] }),
      rolegroup: 'customer',
    })
  const { data, total } = await unread()
  expect([data.length, total > 1]).toEqual([1, true])
  const process = `/ibase/api/v1/prd-task-msg/process/${data[0].taskMsgID}`
  expect((await own('put', process)).data).toMatchObject({ state: 'ptms_processed', processorName: name })
  expect(await own('put', process)).toBe('order message has been processed')
  expect((await unread()).total).toBe(total - 1)
  await own('put', `/bills/api/v1/prd-task-msg-batch-ignore/user/${id}`)
  expect((await unread()).total).toBe(0)

  await own('post', '/bills/api/v1/prd-task-msg', { type: 'report_apply_cancel', taskID: 'order1', senderID: 'x' })
  const reports = await own('get', `/ibase/api/v1/prd-task-msg/user-report/${id}`, { keyword: 'order1' })
  expect(reports).toMatchObject({ total: 1, data: [{ senderID: id, taskID: 'order1', state: 'ptms_new' }] })
  const cancel = `/ibase/api/v1/prd-task-msg/cancel/${reports.data[0].taskMsgID}`
  expect(await as(await server.signIn(demoMobileNo('driver')))('put', cancel)).toBe('access denied')
  expect((await own('put', cancel, { processRemark: '' })).data.state).toBe('ptms_cancelled')
})
