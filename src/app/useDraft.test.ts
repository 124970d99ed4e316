import { effectScope } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { leaveScreen } from '@/store/requests/context'
import { trackChange } from '@/store/requests/inFlight'
import { beginSession } from '@/store/session/session'
import { useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { exchangeInput } from './keptInput'
import { askBeforeDiscard, restoreDraftParts, readDraftParts, useDraft } from './useDraft'

vi.mock('@/ui/alert')
useTestStore()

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

it('going back asks about input, unless the current screen is sending it', async () => {
  vi.mocked(askUser).mockResolvedValue(false)
  const goBack = vi.fn()
  openForm()
  expect(askBeforeDiscard(goBack)).toBe(false)
  screen.stop()
  openForm('typed')
  // Changes that never end in this test: one from the previous screen, and one that doesn't contain the form.
  trackChange(new Promise(() => undefined))
  leaveScreen()
  trackChange(new Promise(() => undefined), { sendsInput: false })
  expect([askBeforeDiscard(goBack), useAppStore().getSnackBar.visible]).toEqual([true, false])
  const change = Promise.resolve()
  trackChange(change)
  expect([askBeforeDiscard(goBack), useAppStore().getSnackBar.text]).toEqual([false, '正在提交，请稍后查看结果'])
  await change
  expect(askBeforeDiscard(goBack)).toBe(true)
  expect(goBack).not.toHaveBeenCalled()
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
