import { afterEach, expect, test, vi } from 'vitest'
import { LocalStore } from './localStore'

afterEach(() => vi.unstubAllGlobals())

test('returns stored values as text, and null if nothing is stored', () => {
  LocalStore.set('isAgreeLicence', false)
  LocalStore.set('lastCarID', 12.5)
  LocalStore.set('tid', '')
  expect(['isAgreeLicence', 'lastCarID', 'tid', 'tname'].map(LocalStore.get)).toEqual(['false', '12.5', '', null])
})

test.each([
  ['restore', ['phoneNumber']],
  ['restoreForChangeTenant', ['token', 'lastReportForCar', 'phoneNumber']],
  ['restoreForDeletedAccount', []],
] as const)('%s keeps the values that are still valid afterwards', (reset, surviving) => {
  const keys = ['token', 'curProjectForOrder', 'lastReportForCar', 'phoneNumber']
  keys.forEach((key) => LocalStore.set(key, 'x'))
  LocalStore[reset]()
  expect(keys.filter((key) => LocalStore.get(key) !== null)).toEqual(surviving)
})

test('a tab keeps its own value when another tab changes it, and a new tab starts with the new value', () => {
  LocalStore.set('batchId', 'mine')
  localStorage.setItem('batchId', 'another')
  expect(LocalStore.get('batchId')).toBe('mine')
  sessionStorage.clear()
  expect(LocalStore.get('batchId')).toBe('another')
})

test('returns null for a record that is damaged or has another structure', () => {
  const isNumbers = (value: unknown): value is number[] =>
    Array.isArray(value) && value.every((item) => typeof item === 'number')
  const read = (text: string) => {
    LocalStore.set('record', text)
    return LocalStore.readJson('record', isNumbers)
  }
  expect(['[1,2]', '[1,', '["a"]', ''].map(read)).toEqual([[1, 2], null, null, null])
})

test('keeps a new value until the page closes, and removes the old one, if the storage is full', () => {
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

test.each(['token', 'batchId'])('keeps %s until the page closes if the browser blocks the storage', (key) => {
  for (const storage of ['localStorage', 'sessionStorage']) vi.stubGlobal(storage, undefined)
  LocalStore.set(key, 'new')
  expect(LocalStore.get(key)).toBe('new')
})
