import { effectScope } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { useKept } from './useKept'
import { useKeptForDay } from './useKeptForDay'

afterEach(() => void vi.useRealTimers())

it("keeps work over night, but no figures that would pass for today's", () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T23:50:00') })
  const open = () => effectScope().run(() => [useKept<string>('work'), useKeptForDay<string>('figures')]) ?? []
  for (const value of open()) value.value = 'seen'
  expect(open().map(({ value }) => value)).toEqual(['seen', 'seen'])
  vi.setSystemTime(new Date('2024-05-21T00:10:00'))
  expect(open().map(({ value }) => value)).toEqual(['seen', undefined])
})
