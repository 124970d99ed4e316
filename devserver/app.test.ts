import axios, { AxiosError } from 'axios'
import { expect, test } from 'vitest'
import { demoMobileNo } from './accounts'
import { useLocalServer } from './testing'

const server = useLocalServer({ now: '2024-05-20T09:00:00+08:00' })

async function getFailure(request: Promise<unknown>): Promise<AxiosError<{ message?: string }>> {
  const failure = await request.catch((error: unknown) => error)
  if (!(failure instanceof AxiosError)) throw new Error('the request did not fail')
  return failure
}

test('an endpoint that is not implemented returns its name, but only to signed-in users', async () => {
  expect((await getFailure(axios.get('/boss/api/v1/risk'))).response?.status).toBe(401)
  const headers = { Authorization: `Bearer ${await server.signIn(demoMobileNo('boss'))}` }
  const { response } = await getFailure(axios.get('/boss/api/v1/risk', { headers }))
  expect(response?.data.message).toBe('not implemented: GET /boss/api/v1/risk')
})

test('the request log lists requests with their gateway and masks secrets', async () => {
  await getFailure(axios.post('/user/api/v1/auth/token/new?a=1', { username: 'x', password: 'hidden', vcode: '' }))
  expect(server.requests()).toEqual([
    {
      method: 'POST',
      gateway: 'user',
      path: '/api/v1/auth/token/new',
      query: { a: '1' },
      body: { username: 'x', password: '***', vcode: '' },
    },
  ])
})

test('requests to a path can be delayed, refused or dropped', async () => {
  const path = '/user/api/v1/auth/licence'
  server.fail({ path, lost: true, times: 1 })
  expect((await getFailure(axios.get(path))).message).toBe('Network Error')
  server.fail({ path, status: 502, times: 1 })
  expect((await getFailure(axios.get(path))).message).toBe('Request failed with status code 502')
  server.fail({ path, delay: 200, times: 1 })
  expect((await getFailure(axios.get(path, { timeout: 20 }))).message).toBe('timeout of 20ms exceeded')
  expect((await axios.get(path)).data.data.Content).toContain('软件许可与服务协议')
})

test('a server that strips optional fields keeps all required ones', async () => {
  const headers = { Authorization: `Bearer ${await server.signIn(demoMobileNo('scheduler'))}` }
  await axios.put('/__test__/strip-optional', { stripsOptional: true })
  const { data } = (await axios.get('/bills/api/v1/prd-task-detail', { headers, params: { limit: 2 } })).data
  expect(data[0]).toMatchObject({ taskDetailNo: expect.any(String), totalVolume: null, taskDetailCompute: null })
  // Every second row keeps its nested records.
  expect(data[1]).toMatchObject({ totalVolume: null, taskDetailCompute: {} })
})

test('an uploaded file is returned unchanged, but only with a file token', async () => {
  const headers = { Authorization: `Bearer ${await server.signIn(demoMobileNo('driver'))}` }
  const { token } = (await axios.post('/user/api/v1/auth/fstoken', undefined, { headers })).data
  const form = new FormData()
  form.append('file[]', new File([new Uint8Array([0, 255, 10, 13])], 'image.jpg', { type: 'image/jpeg' }))
  form.append('file[]', new File(['second'], 'video.mp4'))
  const upload = '/base/api/v1/fs/upload?directory=attachments&token='
  expect((await getFailure(axios.post(`${upload}wrong`, form))).response?.status).toBe(401)
  const { data } = (await axios.post(upload + token, form)).data
  expect(data).toMatchObject([{ filename: 'image.jpg' }, { filename: 'video.mp4' }])
  const url = `/base/api/v1${data[0].uri}?token=`
  const download = await axios.get(url + token, { responseType: 'arraybuffer' })
  expect([...new Uint8Array(download.data)]).toEqual([0, 255, 10, 13])
  expect((await getFailure(axios.get(url))).response?.status).toBe(401)
})

test('the test controls change the clock and the records, and a reset restores both', async () => {
  await axios.put('/__test__/clock', { now: '2024-06-01T08:00:00+08:00' })
  expect(server.world.clock.day(0)).toBe('2024-06-01T00:00:00+08:00')
  const [user] = server.world.users.rows
  await axios.patch(`/__test__/records/users/${user?.id}`, { rights: ['driver-login'] })
  expect(user?.rights).toEqual(['driver-login'])
  expect((await getFailure(axios.get('/__test__/records/sessions'))).response?.status).toBe(400)

  await axios.delete('/__test__/records/waybills')
  const waybill = { endProductionTime: '2024-06-01T07:10:00+08:00', totalVolume: 12345.67 }
  await axios.post('/__test__/records/waybills', waybill)
  const headers = { Authorization: `Bearer ${await server.signIn(demoMobileNo('scheduler'))}` }
  const params = { filter: JSON.stringify({ obj: 'g', period: 'daily' }) }
  const { data: statistics } = await axios.get('/ibase/api/v1/statistics', { headers, params })
  expect(statistics.data[0].values['manufactured-cubic-amount']).toBe(12345.67)

  await axios.post('/__test__/reset')
  expect(server.world.clock.day(0)).toBe('2024-05-20T00:00:00+08:00')
  expect(server.world.users.find(user?.id)?.rights).not.toEqual(['driver-login'])
})
