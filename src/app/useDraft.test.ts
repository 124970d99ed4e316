import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { restoreDraftParts, readDraftParts, useDraft } from './useDraft'

it('keeps restored values that no part has taken over, without saving parts that are not filled in', () => {
  restoreDraftParts({ 'form of an older release': 'typed' })
  const isFilled = vi.fn(() => false)
  const screen = effectScope()
  screen.run(() => useDraft('form', { read: () => 'values', isFilled, restore: vi.fn() }))
  expect(readDraftParts()).toEqual({ 'form of an older release': 'typed' })
  isFilled.mockReturnValue(true)
  expect(readDraftParts()).toEqual({ 'form of an older release': 'typed', form: 'values' })
  screen.stop()
})
