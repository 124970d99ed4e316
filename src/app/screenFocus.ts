import { nextTick } from 'vue'
import type { Router } from 'vue-router'

/** What has the focus when it is lost: the page, or a bar of the last screen. The navigation below keeps it. */
const LOST_FOCUS = 'body, .content, .kro-tool-bar *, .kro-bottom-btn *'
const BUTTONS = '.content button, .content a[href], .content [role="button"]'

interface Pressed {
  at: number
  text?: string | null
}

/** What the user pressed last on each screen, by the screen's place in the browser's history. */
const pressed = new Map<number, Pressed>()

/** Takes a lost focus along: to a new screen's content, or back to the row that had been opened. */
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

/** Rows may have moved, or say something new. */
function findSameButton(before: Pressed | undefined): HTMLElement | undefined {
  if (!before) return undefined
  const buttons = findButtons()
  const same = buttons[before.at]
  const isText = ({ textContent }: HTMLElement) => textContent === before.text
  return same && isText(same) ? same : (buttons.find(isText) ?? same)
}
