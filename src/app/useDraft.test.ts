import { effectScope } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { leaveScreen } from '@/store/requests/context'
import { trackChange } from '@/store/requests/inFlight'
import { beginSession } from '@/store/session/session'
import { exchangeInput } from './keptInput'
import { getDiscardQuestion, restoreDraftParts, readDraftParts, useDraft } from './useDraft'

let screen = effectScope()
/** Sets up a screen with one field and returns a function that reads it. */
function openForm(initial = ''): () => string {
  screen = effectScope()
  let text = initial
  screen.run(() =>
    useDraft<string>('form', { read: () => text || undefined, restore: (restored) => (text = restored) }),
  )
  return () => text
}
afterEach(() => {
  screen.stop()
  restoreDraftParts({})
})

it('keeps restored values that no part has taken over, without saving parts that are not filled in', () => {
  restoreDraftParts({ 'form of an older release': 'typed' })
  const isFilled = vi.fn(() => false)
  screen.run(() => useDraft('form', { read: () => 'values', isFilled, restore: vi.fn() }))
  expect(readDraftParts()).toEqual({ 'form of an older release': 'typed' })
  isFilled.mockReturnValue(true)
  expect(readDraftParts()).toEqual({ 'form of an older release': 'typed', form: 'values' })
})

it('going back needs no confirmation without input, or while the current screen is sending it', async () => {
  openForm()
  expect(getDiscardQuestion()).toBeUndefined()
  screen.stop()
  openForm('typed')
  // A change from the previous screen, which never ends in this test.
  trackChange(new Promise(() => undefined))
  leaveScreen()
  expect(getDiscardQuestion()).toBeDefined()
  const change = Promise.resolve()
  trackChange(change)
  expect(getDiscardQuestion()).toBeUndefined()
  await change
  expect(getDiscardQuestion()).toBeDefined()
})

it.each([
  ['the user comes back from the next screen', 'typed', () => exchange(['terms', 2], ['form', 1])],
  ['another screen has replaced the form', '', () => exchange(['terms', 2], ['list', 1])],
  [
    'the user opens a new form after going back further',
    '',
    () => [exchange(['terms', 2], ['home', 0]), exchange(['home', 0], ['form', 1])],
  ],
  ['another user has signed in', '', () => [beginSession(), exchange(['terms', 2], ['form', 1])]],
])('if %s, the form contains "%s"', (_, text, navigate) => {
  openForm('typed')
  exchange(['form', 1], ['terms', 2])
  screen.stop()
  navigate()
  expect(openForm()()).toBe(text)
})

function exchange([left, leftPosition]: [string, number], [opened, position]: [string, number]): void {
  exchangeInput({ name: left, position: leftPosition }, { name: opened, position })
}
