import { expect, test } from 'vitest'
import { LocalStore } from '@/util/localStore'
import { useSearchHistory } from './useSearchHistory'

const stored = () => JSON.parse(LocalStore.get('historysearched') ?? '[]')

test('keeps ten searches, drops the oldest even for a repeated one, and adds none after `stopRecording`', () => {
  const { history, addSearch, stopRecording } = useSearchHistory()
  const terms = Array.from({ length: 10 }, (_, index) => `工程${index}`)
  terms.forEach(addSearch)
  addSearch('医院')
  expect(stored()).toEqual([...terms.slice(1), '医院'])
  expect(history.value[0]).toBe('医院')
  addSearch('工程5')
  expect(stored()).toEqual([...terms.slice(2), '医院'])
  stopRecording()
  addSearch('学校')
  expect(stored()).not.toContain('学校')
})

test('ignores a stored history that is invalid', () => {
  LocalStore.set('historysearched', '{"visible":true}')
  expect(useSearchHistory().history.value).toEqual([])
})
