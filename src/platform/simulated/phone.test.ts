import { Hono } from 'hono'
import { describe, expect, it } from 'vitest'
import { deviceEvents } from '../events'
import type { FileLocation } from '../types'
import { phoneFromUrl } from './phoneFromUrl'
import { simulatedPhone, type PhoneState } from './phone'

const server = new Hono().get('/kro.apk', (context) => context.body('0123456789'.repeat(10)))
const apk: FileLocation = { directory: 'externalData', path: 'kro0.1.18.apk' }

function phoneWithServer(settings: Partial<PhoneState> = {}) {
  return simulatedPhone({ fetch: async (address, options) => server.request(String(address), options), ...settings })
}

describe('a download', () => {
  it('transfers the whole file and reports its progress', async () => {
    const phone = phoneWithServer()
    const progress: number[] = []
    await phone.files.download('/kro.apk', apk, { onProgress: (part) => progress.push(part) })
    expect(progress).toEqual([0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1])
    expect(await (await phone.files.read(apk)).text()).toBe('0123456789'.repeat(10))
  })

  it('leaves a partial file if it is interrupted, and succeeds when it is repeated', async () => {
    const phone = phoneWithServer({ downloadBreaksAt: 0.4 })
    await expect(phone.files.download('/kro.apk', apk)).rejects.toThrow()
    expect(await phone.files.size(apk)).toBe(40)
    phone.state.downloadBreaksAt = 1
    await phone.files.download('/kro.apk', apk)
    expect(await phone.files.size(apk)).toBe(100)
  })

  it('fails if the server returns an error, or if the folder for the file is missing', async () => {
    const phone = phoneWithServer()
    await expect(phone.files.download('/gone.apk', apk)).rejects.toThrow('404')
    await expect(phone.files.download('/kro.apk', { ...apk, path: 'DownloadFiles/a.pdf' })).rejects.toThrow('folder')
  })
})

it('stores files in folders', async () => {
  const { files } = phoneWithServer()
  const place = (path: string): FileLocation => ({ directory: 'documents', path })
  await files.createFolder(place('DownloadFiles/7'))
  await files.createFolder(place('DownloadFiles/7'))
  await files.download('/kro.apk', place('DownloadFiles/7/a.pdf'))

  expect(await files.list(place(''))).toEqual([{ ...place('DownloadFiles'), name: 'DownloadFiles', isFolder: true }])
  expect(await files.list(place('DownloadFiles/7'))).toEqual([
    { ...place('DownloadFiles/7/a.pdf'), name: 'a.pdf', isFolder: false },
  ])

  await files.remove(place('DownloadFiles'))
  expect(await files.exists(place('DownloadFiles/7/a.pdf'))).toBe(false)
})

it('makes a method fail until `stopFailing` is called, and records every call', async () => {
  const phone = simulatedPhone()
  phone.fail('push.setAlias')
  await expect(phone.push.setAlias({ sequence: 1, alias: 'u1' })).rejects.toThrow('push.setAlias')
  phone.stopFailing('push.setAlias')
  await phone.push.setAlias({ sequence: 1, alias: 'u1' })
  expect(phone.state.alias).toBe('u1')
  expect(phone.calls.map(({ method }) => method)).toEqual(['push.setAlias', 'push.setAlias'])
})

it('closes the app if no listener handles the back key', () => {
  const phone = simulatedPhone()
  deviceEvents.addEventListener('backbutton', (event) => event.preventDefault(), { once: true })
  phone.pressBack()
  expect(phone.state.isClosed).toBe(false)
  phone.pressBack()
  expect(phone.state.isClosed).toBe(true)
})

it('the URL creates a simulated phone and sets its state', async () => {
  expect(phoneFromUrl('?version=0.1.3')).toBeUndefined()

  const phone = phoneFromUrl('?phone=ios&version=0.1.3&id=&refuse=camera&position=121.5,31.2&fail=sim.read')
  expect(phone?.device).toMatchObject({ platform: 'iOS', id: null })
  expect(await phone?.appInfo.version()).toBe('0.1.3')
  expect(await phone?.permissions.request('camera')).toBe(false)
  expect(await phone?.permissions.request('phoneState')).toBe(true)
  expect(await phone?.position.current()).toMatchObject({ longitude: 121.5, latitude: 31.2 })
  await expect(phone?.sim.read()).rejects.toThrow()
  expect(window.__phone__).toBe(phone)
})
