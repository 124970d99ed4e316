import { afterEach, expect, it } from 'vitest'
import { nextTick } from 'vue'
import { addLayer } from './layers'

afterEach(() => (document.body.innerHTML = ''))

const focus = (id: string) => document.getElementById(id)?.focus()
const focused = () => document.activeElement?.id

it('returns the focus to where it was before the layers opened, in whatever order they close', async () => {
  document.body.innerHTML = `
    <main class="content"><button id="opener">open</button><input id="field" /></main>
    <div><button id="entry">by number</button></div><div><input id="number" /></div>`
  focus('opener')
  const closeSheet = addLayer(() => undefined)
  focus('entry')
  const closeDialog = addLayer(() => undefined)
  focus('number')
  closeSheet()
  document.getElementById('entry')?.remove()
  await nextTick()
  expect(focused()).toBe('number')
  closeDialog()
  expect(focused()).toBe('opener')

  // A tap on a field opens its sheet and closes the suggestions of another field.
  const closeSuggestions = addLayer(() => undefined)
  focus('field')
  const closeChoice = addLayer(() => undefined)
  closeSuggestions()
  focus('number')
  closeChoice()
  expect(focused()).toBe('field')
  focus('opener')

  // The order guide registers its layer while a picker is already open, and does not take the focus.
  const closePicker = addLayer(() => undefined)
  focus('number')
  const closeGuide = addLayer(() => undefined)
  closePicker()
  document.getElementById('number')?.remove()
  await nextTick()
  expect(focused()).toBe('opener')
  closeGuide()

  // If the user is typing on the screen, the focus stays there.
  const close = addLayer(() => undefined)
  focus('field')
  close()
  expect(focused()).toBe('field')
})
