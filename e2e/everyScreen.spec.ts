import type { Page } from '@playwright/test'
import { DEMO_ACCOUNTS } from '../devserver/accounts'
import { routePath } from '../src/config/routeNames'
import { simulateReconnect, expect, openApp, test } from './fixtures'
import { enlargeText, findHiddenTexts } from './largeText'
import { waitUntilStable, openScreen, tap, getScreenText, getFormValues, watchRequests } from './screenActions'
import { screenPaths, type StartingPoint, type Screen } from './screenPaths'

/** Screens that may be empty if there are no records. */
const MAY_BE_EMPTY: readonly string[] = ['contactlist', 'groupchat'] satisfies Screen[]

/** Screens that open only after a response. Without one, the user has to tap again. */
const NEED_RESPONSE: readonly string[] = [
  'appointment',
  'groupchat',
  'mycarinfo',
  'p2pchat',
  'patrolscan',
  'pdfviewer',
  'qrcodeshow',
  'waybillscan',
] satisfies Screen[]

// A screen that fits on a small phone with large type fits on all.
test.use({ viewport: { width: 360, height: 640 }, actionTimeout: 15_000, navigationTimeout: 15_000 })

// A user without rights sees no more than a visitor.
const people = DEMO_ACCOUNTS.flatMap(({ role }) => (role === 'noRights' ? [] : role))
for (const who of ['visitor', ...people] as const) {
  test(`all screens of ${who} handle failures, missing fields and empty lists`, async ({ page, server, signIn }) => {
    test.slow()
    const faults = watchErrors(page)
    const asked = watchRequests(page)
    const found: string[] = []
    const opened = new Set<Screen>()
    const tapped = new Set<string | undefined>()

    await enlargeText(page, 1.3)
    await openApp(page, '/?phone=android&position=120.2,30.2')
    if (who !== 'visitor') await signIn(who)
    await expect(page).toHaveURL(who === 'visitor' ? /#\/pwdlogin$/ : /#\/(?!pwdlogin)\w/)
    const home = new URL(page.url()).hash.slice(1)
    await follow(who, home)
    await openTheRest()

    await server.stripOptional()
    for (const name of opened) await visit(name, 'with the least', () => openScreen(page, routePath(name)))
    await server.stripOptional(false)

    await server.clearRecords()
    for (const name of opened) await visit(name, 'without records', () => openScreen(page, routePath(name)))
    await server.fail({ path: '/', message: 'out of order' })
    for (const name of opened) await visit(name, 'refused', () => openScreen(page, routePath(name)))
    expect(found).toEqual([])

    /** Opens all screens that can be reached from this one, recursively. */
    async function follow(opener: StartingPoint, place: string) {
      for (const [name, [from, ...taps]] of Object.entries(screenPaths) as [Screen, (typeof screenPaths)[Screen]][]) {
        if (from !== opener) continue
        const path = routePath(name)
        const last = taps.at(-1)
        const reach = async () => {
          await openScreen(page, place)
          for (const text of taps.slice(0, -1)) await tap(page, text)
        }
        const open = () => (last ? tap(page, last) : openScreen(page, path))
        await visit(name, 'without a line', async () => {
          await reach()
          // The requests of the previous screen finish before the connection fails.
          await waitUntilStable(page)
          await expect.poll(() => asked.size, { intervals: [50] }).toBe(0)
          await server.fail({ path: '/', status: 504 })
          await open()
        })
        // The error may appear a moment after the response, and disappear while the screen retries.
        let said = ''
        const tells = expect.poll(async () => (said = await getScreenText(page)), { intervals: [50], timeout: 1500 })
        await tells.toMatch(/重试|重新加载|–/).catch(() => undefined)
        const lost = await outline()
        await server.clearFaults()
        await visit(name, 'with the line back', () => simulateReconnect(page).then(() => waitUntilStable(page)))
        const back = await outline()
        const isOpen = page.url().endsWith(`#${path}`)
        await visit(name, 'with records', async () => {
          await reach()
          await open()
          if (last) await page.waitForURL(({ hash }) => hash === `#${path}`)
        })
        const whole = await outline()
        const isTold = /重试|重新加载/.test(said) || (said.includes('–') && !whole.includes('–'))
        if (!isOpen && !NEED_RESPONSE.includes(name)) found.push(`${name} does not open without a line`)
        if (isOpen && lost !== whole && !isTold) found.push(`${name} does not say that answers are lost`)
        if (isOpen && back !== whole) found.push(`${name} does not come back with the line`)
        // Poll, because moving elements may cover a text for a moment.
        const hidden = expect.poll(() => findHiddenTexts(page)).toEqual([])
        await hidden.catch(async () => found.push(`${name}: ${(await findHiddenTexts(page)).join()}`))
        if (opener === who) tapped.add(taps[0])
        opened.add(name)
        await follow(name, path)
      }
    }

    /** Opens the tiles and tabs of the home screen that are missing in `screenPaths`. */
    async function openTheRest() {
      await openScreen(page, home)
      const buttons = page.locator('.kro-home-page-action .page button, .kro-bottom-nav button:not(.active)')
      for (const [at, text] of (await buttons.allInnerTexts()).entries()) {
        const title = text.replace(/^[\d\s]+/, '')
        if (tapped.has(title)) continue
        await visit(title, 'from the home', async () => {
          await openScreen(page, home)
          await buttons.nth(at).click()
          await page.waitForURL(({ hash }) => hash !== `#${home}`)
        })
      }
    }

    /**
     * Returns which texts, fields and buttons are filled or blank. Their content is masked, because it may change over
     * time.
     */
    async function outline() {
      const buttons = await page.locator('.kro-bottom-btn').allInnerTexts()
      return [await getScreenText(page), await getFormValues(page), ...buttons].join('\n').replace(/[^\n|–…]+/g, 'x')
    }

    async function visit(name: string, how: string, open: () => Promise<unknown>) {
      await open().catch(({ message }: Error) => faults.push(message))
      const flaw = () => (asked.size ? 'still asking' : findDefect(page, MAY_BE_EMPTY.includes(name)))
      const seen = expect.poll(flaw, { intervals: [50] })
      await seen.toBe('').catch(async () => faults.push(await findDefect(page)))
      found.push(...faults.splice(0).map((fault) => `${name} ${how}: ${fault}`))
    }
  })
}

function watchErrors(page: Page): string[] {
  const faults: string[] = []
  page.on('pageerror', ({ message }) => faults.push(message))
  // Vue catches errors during rendering and logs them.
  page.on('console', (message) => {
    if (/^(Type|Reference|Range|Syntax)Error/.test(message.text())) faults.push(message.text())
  })
  return faults
}

/** Returns an obvious defect of the page, such as `undefined` in a text, or an empty string. */
function findDefect(page: Page, mayBeEmpty = false): Promise<string> {
  return page.evaluate((isEmptyFine) => {
    const content = document.querySelector<HTMLElement>('.content')
    const text = content?.innerText.trim() ?? ''
    const [nonsense] = /\b(NaN|undefined|null)\b|\[object/.exec(document.body.innerText) ?? []
    if (nonsense) return `"${nonsense}" on the page`
    if (/加载中\.{6}/.test(text)) return 'still loading'
    if (!text && !isEmptyFine && !content?.querySelector('img, canvas, input')) return 'nothing on the page'
    return content && content.scrollWidth > content.clientWidth ? 'wider than the phone' : ''
  }, mayBeEmpty)
}
