import type { Locator, Page, Request } from '@playwright/test'

/** Pass this text to `tap()` to tap the first record of a list. */
export const RECORD = 'record'

interface ClientRoot extends HTMLElement {
  __vue_app__: { config: { globalProperties: { $router: { push: (path: string) => Promise<unknown> } } } }
}

/** Opens a screen by its path. Dialogs over the previous screen close first, one at a time. */
export async function openScreen(page: Page, path: string): Promise<void> {
  await page.evaluate(async (to) => {
    const root = document.querySelector<ClientRoot>('#root')
    for (let times = 0; location.hash !== `#${to}` && times < 9; times += 1) {
      await root?.__vue_app__.config.globalProperties.$router.push(to)
      if (location.hash === `#${to}`) return
      // The app asks before it discards a draft.
      await new Promise((pass) => setTimeout(pass, 300))
      const buttons = [...document.querySelectorAll<HTMLElement>('.van-dialog button')]
      buttons.find(({ textContent }) => textContent === '放弃')?.click()
    }
  }, path)
}

/**
 * Taps a button, menu item, form field or record as soon as no other element covers it. An exact match of the text is
 * preferred to a partial one. `twice` simulates a double tap.
 */
export async function tap(page: Page, text: string, { twice = false } = {}): Promise<void> {
  await page.waitForFunction(tapTopmost, { text, record: RECORD, twice }, { timeout: 10_000 }).catch(() => {
    throw new Error(`nothing to tap is called ${text}`)
  })
  await waitUntilStable(page)
}

/** Fills in a field of a form or a table, or a search by its placeholder. */
export async function type(page: Page, name: string, text: string): Promise<void> {
  await fieldOf(page, name).fill(text)
  await fieldOf(page, name).blur()
}

export function fieldOf(page: Page, name: string): Locator {
  const inRow = page.getByRole('group', { name }).getByRole('textbox')
  return inRow.or(page.getByPlaceholder(name)).or(page.getByRole('textbox', { name, exact: true }))
}

/** Waits until the page's content has stopped changing, for at most two seconds. */
export async function waitUntilStable(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const still = 20
    await new Promise<void>((rest) => {
      let timer = setTimeout(rest, still)
      setTimeout(rest, 2000)
      new MutationObserver(() => {
        clearTimeout(timer)
        timer = setTimeout(rest, still)
      }).observe(document.body, { childList: true, subtree: true, characterData: true })
    })
  })
}

function tapTopmost({ text, record, twice }: { text: string; record: string; twice: boolean }): boolean {
  if (document.querySelector('.loading-screen')) return false
  // The app ignores taps for a moment after each change. Remove that delay.
  for (const name of ['holds-taps', 'just-changed']) document.querySelector(`.${name}`)?.classList.remove(name)
  const targets = 'button, [role=button], [role=menuitem], [role=gridcell], .kro-form-row'
  const named = [...document.querySelectorAll<HTMLElement>(targets)].flatMap((element) => {
    const label = element.matches('.kro-form-row') && element.querySelector('.label')
    const target = label ? element.querySelector<HTMLElement>('.dialog-field') : element
    const words = ((label || element).textContent ?? '').replace(/\s+/g, ' ').replace(/^\*|[:：]\s*$/g, '')
    const name = element.getAttribute('aria-label') ?? words.trim()
    return target?.checkVisibility() ? [{ name, target }] : []
  })
  const exact = named.filter(({ name }) => name === text)
  const like = named.filter(({ name, target }) => (text === record ? target.matches('.row') : name.includes(text)))
  for (const { target } of exact.length ? exact : like) {
    target.scrollIntoView({ block: 'nearest' })
    const { x, y, width, height } = target.getBoundingClientRect()
    const hit = () => document.elementFromPoint(x + width / 2, y + height / 2)
    if (target.matches(':disabled') || !target.contains(hit())) continue
    target.click()
    const again = () => (hit()?.closest<HTMLElement>('button, [role=button]') ?? target).click()
    if (twice) setTimeout(again, 150)
    return true
  }
  return false
}

/** Returns the text of the visible messages and dialogs, except those that are fading out. */
export function getShownMessages(page: Page): Promise<string> {
  return page.evaluate(() => {
    const messages = [...document.querySelectorAll('.kro-snack-bar, .van-dialog, .van-toast')]
    const lasting = messages.filter((message) => !message.closest('[class*=leave-active]'))
    return lasting.map(({ textContent }) => textContent?.trim()).join(' ')
  })
}

/**
 * Records the text of all messages and dialogs from now on, however briefly they are shown. Returns a function that
 * reads it.
 */
export async function recordMessages(page: Page): Promise<() => Promise<string>> {
  const heard = await page.evaluateHandle(() => {
    const words = new Set<string>()
    const note = () => {
      const messages = document.querySelectorAll('.kro-snack-bar, .van-dialog, .van-toast, .content h2, .content h3')
      for (const { textContent } of messages) words.add(textContent?.trim() ?? '')
    }
    new MutationObserver(note).observe(document.body, { childList: true, subtree: true, characterData: true })
    return words
  })
  return () => heard.evaluate((words) => [...words].join(' '))
}

/** Returns the values of all fields in the current form. */
export function getFormValues(page: Page): Promise<string> {
  return page.evaluate(() => {
    const fields = document.querySelectorAll<HTMLInputElement>('.content input, .content textarea')
    const chosen = document.querySelectorAll('.content .dialog-field, .content [aria-pressed=true]')
    return [...[...fields].map(({ value }) => value), ...[...chosen].map(({ textContent }) => textContent)].join('|')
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

/** Returns the class and text of disabled buttons and loading indicators. */
export function getBusyElements(page: Page): Promise<string> {
  return page.evaluate(() => {
    const busy = '.kro-bottom-btn :disabled, .van-button--loading, .loading-screen, .kro-spinner, .van-loading'
    return [...document.querySelectorAll(busy)]
      .map(({ className, textContent }) => `${className} ${textContent}`)
      .join()
  })
}

/** Tracks the requests in flight, so that tests can wait for all responses. */
export function watchRequests(page: Page): ReadonlySet<Request> {
  const asked = new Set<Request>()
  page.on('request', (request) => asked.add(request))
  // A response may trigger another request immediately, so wait until the page has had time to send it.
  const end = async (request: Request) => {
    await page.evaluate(() => 0).catch(() => undefined)
    setTimeout(() => asked.delete(request), 50)
  }
  page.on('requestfinished', end)
  page.on('requestfailed', end)
  return asked
}
