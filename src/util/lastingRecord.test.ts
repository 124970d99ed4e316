import { afterEach, expect, it, vi } from 'vitest'
import { LastingRecord } from './lastingRecord'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('a database that never answers costs the pictures, and neither the words nor the time of the user', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('indexedDB', { open: () => ({}) })
  const stored = LastingRecord.set({ words: '爆胎', pictures: ['x'.repeat(20_000)] })
  expect(localStorage.getItem('savepoint')).toContain('爆胎')
  await vi.runAllTimersAsync()
  await stored

  const found = LastingRecord.get()
  await vi.runAllTimersAsync()
  const { words, pictures } = (await found) as { words: string; pictures: string[] }
  expect([words, pictures.filter(Boolean)]).toEqual(['爆胎', []])
})
