import { nextTick } from 'vue'
import type { Router } from 'vue-router'

/**
 * The focus counts as lost on these elements: the page, and the bars of the previous screen. The bottom navigation
 * keeps it.
 */
const LOST_FOCUS = 'body, .content, .kro-tool-bar *, .kro-bottom-btn *'
const BUTTONS = '.content button, .content a[href], .content [role="button"]'

interface Pressed {
  at: number
  text?: string | null
}

/** The button that the user pressed last on each screen, by the screen's position in the browser's history. */
const pressed = new Map<number, Pressed>()

/**
 * Moves a lost focus after a change of screen: to the new screen's content, or back to the button that opened the last
 * one.
 */
export function watchFocus(router: Router): void {
  let place = 0
  router.afterEach(async (_to, _from, failure) => {
    if (failure) return
    const buttons = findButtons()
    const at = buttons.findIndex((button) => button === document.activeElement)
    pressed.set(place, { at, text: buttons[at]?.textContent })

    const before = place
    place = Number(router.options.history.state.position)
    await nextTick()
    if (!document.activeElement?.matches(LOST_FOCUS)) return
    const opener = place < before ? findSameButton(pressed.get(place)) : undefined
    const target = opener ?? document.querySelector<HTMLElement>('.content')
    target?.focus({ preventScroll: true })
  })
}

function findButtons(): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(BUTTONS)]
}

/** Finds the button again, even if the rows have moved or its text has changed. */
function findSameButton(before: Pressed | undefined): HTMLElement | undefined {
  if (!before) return undefined
  const buttons = findButtons()
  const same = buttons[before.at]
  const isText = ({ textContent }: HTMLElement) => textContent === before.text
  return same && isText(same) ? same : (buttons.find(isText) ?? same)
}
