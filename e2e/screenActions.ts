import type { Locator, Page, Request } from '@playwright/test'

/** Taps the first record of a list. */
export const RECORD = 'record'

interface ClientRoot extends HTMLElement {
  __vue_app__: { config: { globalProperties: { $router: { push: (path: string) => Promise<unknown> } } } }
}

/** Opens a screen by its address; what lies over the last one closes first, one at a time. */
export async function show(page: Page, path: string): Promise<void> {
  await page.evaluate(async (to) => {
    const root = document.querySelector<ClientRoot>('#root')
    for (let times = 0; location.hash !== `#${to}` && times < 9; times += 1) {
      await root?.__vue_app__.config.globalProperties.$router.push(to)
      if (location.hash === `#${to}`) return
      // Who has typed something is asked before he loses it.
      await new Promise((pass) => setTimeout(pass, 300))
      const buttons = [...document.querySelectorAll<HTMLElement>('.van-dialog button')]
      buttons.find(({ textContent }) => textContent === '放弃')?.click()
    }
  }, path)
}

/**
 * Taps a button, an entry of a menu, a field or a record, once it lies on top; one of just this name goes before one that
 * only contains it. A hasty person taps twice.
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

/** Waits until the page has come to rest. */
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
  // The client ignores taps for a moment after each change. This user has read what is new by then.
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

/** The words of the messages and dialogs in view, but for those that are fading. */
export function getShownMessages(page: Page): Promise<string> {
  return page.evaluate(() => {
    const messages = [...document.querySelectorAll('.kro-snack-bar, .van-dialog, .van-toast')]
    const lasting = messages.filter((message) => !message.closest('[class*=leave-active]'))
    return lasting.map(({ textContent }) => textContent?.trim()).join(' ')
  })
}

/** Notes every word of messages and dialogs from now on, however soon it goes; what it returns tells them. */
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

/** All that the form in view holds. */
export function typed(page: Page): Promise<string> {
  return page.evaluate(() => {
    const fields = document.querySelectorAll<HTMLInputElement>('.content input, .content textarea')
    const chosen = document.querySelectorAll('.content .dialog-field, .content [aria-pressed=true]')
    return [...[...fields].map(({ value }) => value), ...[...chosen].map(({ textContent }) => textContent)].join('|')
  })
}

/** What can be read on the screen, but for maps, where labels stand in any order. */
export function textOf(page: Page): Promise<string> {
  return page.evaluate(() => {
    const content = document.querySelector<HTMLElement>('.content')
    const maps = [...(content?.querySelectorAll<HTMLElement>('.leaflet-container') ?? [])]
    return maps.reduce((text, map) => text.replace(map.innerText, ''), content?.innerText ?? '').trim()
  })
}

/** What still keeps the user waiting. */
export function getBusyElements(page: Page): Promise<string> {
  return page.evaluate(() => {
    const busy = '.kro-bottom-btn :disabled, .van-button--loading, .loading-screen, .kro-spinner, .van-loading'
    return [...document.querySelectorAll(busy)]
      .map(({ className, textContent }) => `${className} ${textContent}`)
      .join()
  })
}

/** Requests under way: a screen is only judged once all its answers are there. */
export function watchRequests(page: Page): ReadonlySet<Request> {
  const asked = new Set<Request>()
  page.on('request', (request) => asked.add(request))
  // An answer may lead to another request right away, so the screen counts as busy until the page has had time for it.
  const end = async (request: Request) => {
    await page.evaluate(() => 0).catch(() => undefined)
    setTimeout(() => asked.delete(request), 50)
  }
  page.on('requestfinished', end)
  page.on('requestfailed', end)
  return asked
}
