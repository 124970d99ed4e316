import { afterEach, expect, test, vi } from 'vitest'
import { LocalStore } from './localStore'

afterEach(() => vi.unstubAllGlobals())

test('a stored value is its text, and nothing stored is not an empty text', () => {
  LocalStore.set('isAgreeLicence', false)
  LocalStore.set('lastCarID', 12.5)
  LocalStore.set('tid', '')
  expect(['isAgreeLicence', 'lastCarID', 'tid', 'tname'].map(LocalStore.get)).toEqual(['false', '12.5', '', null])
})

test.each([
  ['restore', ['phoneNumber']],
  ['restoreForChangeTenant', ['token', 'lastReportForCar', 'phoneNumber']],
  ['restoreForDeletedAccount', []],
] as const)('%s leaves what outlives the occasion', (reset, surviving) => {
  const keys = ['token', 'curProjectForOrder', 'lastReportForCar', 'phoneNumber']
  keys.forEach((key) => LocalStore.set(key, 'x'))
  LocalStore[reset]()
  expect(keys.filter((key) => LocalStore.get(key) !== null)).toEqual(surviving)
})

test('a window stays at what it shows while another one opens something else, and a new one begins with that', () => {
  LocalStore.set('batchId', 'mine')
  localStorage.setItem('batchId', 'another')
  expect(LocalStore.get('batchId')).toBe('mine')
  sessionStorage.clear()
  expect(LocalStore.get('batchId')).toBe('another')
})

test('a record that is damaged or of another form counts as absent', () => {
  const isNumbers = (value: unknown): value is number[] =>
    Array.isArray(value) && value.every((item) => typeof item === 'number')
  const read = (text: string) => {
    LocalStore.set('record', text)
    return LocalStore.readJson('record', isNumbers)
  }
  expect(['[1,2]', '[1,', '["a"]', ''].map(read)).toEqual([[1, 2], null, null, null])
})

test('a full storage keeps the new value for the life of the page, never the old one', () => {
  const storage = localStorage
  LocalStore.set('token', 'old')
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => storage.getItem(key),
    removeItem: (key: string) => storage.removeItem(key),
    setItem: () => {
      throw new DOMException('full', 'QuotaExceededError')
    },
  })
  LocalStore.set('token', 'new')
  expect(LocalStore.get('token')).toBe('new')
  expect(storage.getItem('token')).toBeNull()
  LocalStore.restore()
  expect(LocalStore.get('token')).toBeNull()
})
