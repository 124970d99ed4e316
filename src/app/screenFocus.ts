import { nextTick } from 'vue'
import type { Router } from 'vue-router'

/**
 * Elements that must not keep the focus after a change of screen: the page itself, and the buttons in the bars of the
 * previous screen. The bottom navigation keeps the focus.
 */
const LOST_FOCUS = 'body, .content, .kro-tool-bar *, .kro-bottom-btn *'
const BUTTONS = '.content button, .content a[href], .content [role="button"]'

interface PressedButton {
  index: number
  text?: string | null
}

/** The button that the user pressed last on each screen, by the screen's position in the browser's history. */
const pressedButtons = new Map<number, PressedButton>()

/**
 * Restores a lost focus after each change of screen. When the user comes back to a screen, the button that they pressed
 * there gets the focus again. On a new screen, the content gets it.
 */
export function restoreFocusOnNavigation(router: Router): void {
  let position = 0
  router.afterEach(async (_to, _from, failure) => {
    if (failure) return
    const buttons = findButtons()
    const index = buttons.findIndex((button) => button === document.activeElement)
    pressedButtons.set(position, { index, text: buttons[index]?.textContent })

    const previous = position
    position = Number(router.options.history.state.position)
    await nextTick()
    if (!document.activeElement?.matches(LOST_FOCUS)) return
    const opener = position < previous ? findSameButton(pressedButtons.get(position)) : undefined
    const target = opener ?? document.querySelector<HTMLElement>('.content')
    target?.focus({ preventScroll: true })
  })
}

function findButtons(): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(BUTTONS)]
}

/** Finds a button again, even if the rows have moved or its text has changed. */
function findSameButton(previous: PressedButton | undefined): HTMLElement | undefined {
  if (!previous) return undefined
  const buttons = findButtons()
  const same = buttons[previous.index]
  const hasSameText = ({ textContent }: HTMLElement) => textContent === previous.text
  return same && hasSameText(same) ? same : (buttons.find(hasSameText) ?? same)
}
