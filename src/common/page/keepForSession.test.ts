import { afterEach, expect, it, vi } from 'vitest'
import { keepForDay } from './keepForDay'
import { keepForSession } from './keepForSession'

afterEach(() => void vi.useRealTimers())

it("keeps work over night, but no figures that would pass for today's", () => {
  vi.useFakeTimers({ now: new Date('2024-05-20T23:50:00') })
  const [work, figures] = [keepForSession<string>(), keepForDay<string>()]
  work.set('trip')
  figures.set('12车')
  expect([work.get(), figures.get()]).toEqual(['trip', '12车'])
  vi.setSystemTime(new Date('2024-05-21T00:10:00'))
  expect([work.get(), figures.get()]).toEqual(['trip', undefined])
})
