import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { handParts, readParts, useSavepoint } from './useSavepoint'

it('keeps what no part has taken back, which makes nothing else on the screen count as filled in', () => {
  handParts({ 'form of an older release': 'typed' })
  const isFilled = vi.fn(() => false)
  const screen = effectScope()
  screen.run(() => useSavepoint('form', { read: () => 'values', isFilled, restore: vi.fn() }))
  expect(readParts()).toEqual({ 'form of an older release': 'typed' })
  isFilled.mockReturnValue(true)
  expect(readParts()).toEqual({ 'form of an older release': 'typed', form: 'values' })
  screen.stop()
})
