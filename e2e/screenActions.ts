import type { Locator, Page, Request } from '@playwright/test'

/** Pass this text to `tap()` to tap the first record of a list. */
export const RECORD = 'record'

interface AppRoot extends HTMLElement {
  __vue_app__: { config: { globalProperties: { $router: { push: (path: string) => Promise<unknown> } } } }
}

/** Opens a screen by its path. If dialogs are open, each attempt closes one of them. */
export async function openScreen(page: Page, path: string): Promise<void> {
  await page.evaluate(async (target) => {
    const root = document.querySelector<AppRoot>('#root')
    for (let attempt = 0; location.hash !== `#${target}` && attempt < 9; attempt += 1) {
      await root?.__vue_app__.config.globalProperties.$router.push(target)
    }
  }, path)
}

/**
 * Taps a button, menu item, form field or record as soon as no other element covers it. An exact match of the text is
 * preferred to a partial one. `twice` simulates a double tap.
 */
export async function tap(page: Page, text: string, { twice = false } = {}): Promise<void> {
  const options = { text, record: RECORD, taps: !twice }
  const target = await page.waitForFunction(findTopmost, options, { timeout: 10_000 }).catch(() => {
    throw new Error(`no element with the text "${text}" can be tapped`)
  })
  if (twice) await target.asElement()?.evaluate(doubleTap)
  await waitUntilStable(page)
}

/** Fills in the field with this label or placeholder, and removes the focus from it. */
export async function fillField(page: Page, name: string, text: string): Promise<void> {
  await getField(page, name).fill(text)
  await getField(page, name).blur()
}

export function getField(page: Page, name: string): Locator {
  const inRow = page.getByRole('group', { name }).getByRole('textbox')
  return inRow.or(page.getByPlaceholder(name)).or(page.getByRole('textbox', { name, exact: true }))
}

/** Waits until the page's content has stopped changing, for at most two seconds. */
export async function waitUntilStable(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const quietTime = 20
    await new Promise<void>((resolve) => {
      let timer = setTimeout(resolve, quietTime)
      setTimeout(resolve, 2000)
      new MutationObserver(() => {
        clearTimeout(timer)
        timer = setTimeout(resolve, quietTime)
      }).observe(document.body, { childList: true, subtree: true, characterData: true })
    })
  })
}

/**
 * Taps twice at the centre of an element, whatever is there at the second tap. This function runs in the page, because on
 * a busy machine, the second tap could otherwise come so late that it counts as intended.
 */
export async function doubleTap(element: Element): Promise<void> {
  const { x, y, width, height } = element.getBoundingClientRect()
  const point = { clientX: x + width / 2, clientY: y + height / 2 }
  const tap = () => {
    const target = document.elementFromPoint(point.clientX, point.clientY)
    const event = { ...point, detail: 1, bubbles: true, cancelable: true }
    target?.dispatchEvent(new PointerEvent('pointerdown', event))
    if (!target?.closest(':disabled')) target?.dispatchEvent(new MouseEvent('click', event))
  }
  tap()
  await new Promise((resolve) => setTimeout(resolve, 150))
  tap()
}

/** Returns the element with this text if no other element covers it. With `taps`, it also taps the element. */
function findTopmost({ text, record, taps }: { text: string; record: string; taps: boolean }): HTMLElement | undefined {
  if (document.querySelector('.loading-screen')) return undefined
  // The app ignores taps for a moment after rows have moved. Remove that delay.
  document.documentElement.classList.remove('blocks-taps')
  const selector = 'button, [role=button], [role=menuitem], [role=gridcell], .kro-form-row'
  const candidates = [...document.querySelectorAll<HTMLElement>(selector)].flatMap((element) => {
    const label = element.matches('.kro-form-row') && element.querySelector('.label')
    const target = label ? element.querySelector<HTMLElement>('.dialog-field') : element
    const content = ((label || element).textContent ?? '').replace(/\s+/g, ' ').replace(/^\*|[:：]\s*$/g, '')
    const name = element.getAttribute('aria-label') ?? content.trim()
    return target?.checkVisibility() ? [{ name, target }] : []
  })
  const exactMatches = candidates.filter(({ name }) => name === text)
  const partialMatches = candidates.filter(({ name, target }) =>
    text === record ? target.matches('.row') : name.includes(text),
  )
  for (const { target } of exactMatches.length ? exactMatches : partialMatches) {
    target.scrollIntoView({ block: 'nearest' })
    const { x, y, width, height } = target.getBoundingClientRect()
    const topmost = document.elementFromPoint(x + width / 2, y + height / 2)
    if (target.matches(':disabled') || !target.contains(topmost)) continue
    if (taps) target.click()
    return target
  }
  return undefined
}

/** Returns the text of the visible messages and dialogs, except those that are fading out. */
export function getShownMessages(page: Page): Promise<string> {
  return page.evaluate(() => {
    const messages = [...document.querySelectorAll('.kro-snack-bar, .van-dialog, .van-toast')]
    const visible = messages.filter((message) => !message.closest('[class*=leave-active]'))
    return visible.map(({ textContent }) => textContent?.trim()).join(' ')
  })
}

/**
 * Records the text of all messages, dialogs and headings from now on, however briefly they are shown. Returns a
 * function that reads it.
 */
export async function recordMessages(page: Page): Promise<() => Promise<string>> {
  const recorded = await page.evaluateHandle(() => {
    const texts = new Set<string>()
    const record = () => {
      const messages = document.querySelectorAll('.kro-snack-bar, .van-dialog, .van-toast, .content h2, .content h3')
      for (const { textContent } of messages) texts.add(textContent?.trim() ?? '')
    }
    new MutationObserver(record).observe(document.body, { childList: true, subtree: true, characterData: true })
    return texts
  })
  return () => recorded.evaluate((texts) => [...texts].join(' '))
}

/** Returns the values of all fields in the current form. */
export function getFormValues(page: Page): Promise<string> {
  return page.evaluate(() => {
    const fields = document.querySelectorAll<HTMLInputElement>('.content input, .content textarea')
    const choices = document.querySelectorAll('.content .dialog-field, .content [aria-pressed=true]')
    return [...[...fields].map(({ value }) => value), ...[...choices].map(({ textContent }) => textContent)].join('|')
  })
}

/** Returns the text on the screen without maps, whose labels have no fixed order. */
export function getScreenText(page: Page): Promise<string> {
  return page.evaluate(() => {
    const content = document.querySelector<HTMLElement>('.content')
    const maps = [...(content?.querySelectorAll<HTMLElement>('.leaflet-container') ?? [])]
    return maps.reduce((text, map) => text.replace(map.innerText, ''), content?.innerText ?? '').trim()
  })
}

/** Returns the class and text of loading indicators, and of disabled buttons in the bottom bar. */
export function getBusyElements(page: Page): Promise<string> {
  return page.evaluate(() => {
    const selector = '.kro-bottom-btn :disabled, .van-button--loading, .loading-screen, .kro-spinner, .van-loading'
    return [...document.querySelectorAll(selector)]
      .map(({ className, textContent }) => `${className} ${textContent}`)
      .join()
  })
}

/** Returns the requests in flight, as a set that stays up to date. Tests use it to wait for all responses. */
export function trackRequests(page: Page): ReadonlySet<Request> {
  const inFlight = new Set<Request>()
  page.on('request', (request) => inFlight.add(request))
  // A response may trigger another request immediately, so wait until the page has had time to send it.
  const remove = async (request: Request) => {
    await page.evaluate(() => 0).catch(() => undefined)
    setTimeout(() => inFlight.delete(request), 50)
  }
  page.on('requestfinished', remove)
  page.on('requestfailed', remove)
  return inFlight
}
