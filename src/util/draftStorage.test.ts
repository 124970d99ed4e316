import { afterEach, expect, it, vi } from 'vitest'
import { DraftStorage } from './draftStorage'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('restores the text without the pictures, after a short wait, if the database never responds', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('indexedDB', { open: () => ({}) })
  const pictures = [...'123456789'].map((digit) => digit.repeat(20_000))
  const saving = DraftStorage.set({ words: '爆胎', pictures })
  expect(localStorage.getItem('savepoint')).toContain('爆胎')
  await vi.runAllTimersAsync()
  await saving

  const startedAt = Date.now()
  const restoring = DraftStorage.get()
  await vi.runAllTimersAsync()
  expect(await restoring).toEqual({ words: '爆胎', pictures: Array(9) })
  expect(Date.now() - startedAt).toBeLessThan(5000)
})

it('waits for a picture that an earlier save is still storing', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('indexedDB', { open: () => ({}) })
  const draft = { picture: '7'.repeat(20_000) }
  void DraftStorage.set(draft)
  let isSaved = false
  void DraftStorage.set(draft).then(() => (isSaved = true))
  await vi.advanceTimersByTimeAsync(1000)
  expect(isSaved).toBe(false)
  await vi.runAllTimersAsync()
  expect(isSaved).toBe(true)
})
