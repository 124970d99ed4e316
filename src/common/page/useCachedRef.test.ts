import { effectScope } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { useCachedRef } from './useCachedRef'
import { useDailyCachedRef } from './useDailyCachedRef'

afterEach(() => void vi.useRealTimers())

it('keeps values past midnight, except those of the daily cache', () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T23:50:00') })
  const open = () => effectScope().run(() => [useCachedRef<string>('work'), useDailyCachedRef<string>('figures')]) ?? []
  for (const value of open()) value.value = 'seen'
  expect(open().map(({ value }) => value)).toEqual(['seen', 'seen'])
  vi.setSystemTime(new Date('2024-05-21T00:10:00'))
  expect(open().map(({ value }) => value)).toEqual(['seen', undefined])
})
