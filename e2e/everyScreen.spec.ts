import type { Page } from '@playwright/test'
import { DEMO_ACCOUNTS } from '../devserver/accounts'
import { routePath } from '../src/config/routeNames'
import { expect, openApp, simulateReconnect, test } from './fixtures'
import { enlargeText, findTextProblems, setTextScale } from './largeText'
import { getFormValues, getScreenText, openScreen, tap, trackRequests, waitUntilStable } from './screenActions'
import { screenPaths, type Screen, type StartingPoint } from './screenPaths'

/** Screens that may be empty if there are no records. */
const MAY_BE_EMPTY: readonly string[] = ['contactlist', 'groupchat'] satisfies Screen[]

/** The text is this much larger than normal. Android offers up to twice the size. */
const TEXT_SCALE = 1.3
const MAX_TEXT_SCALE = 2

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
const roles = DEMO_ACCOUNTS.flatMap(({ role }) => (role === 'noRights' ? [] : role))
for (const role of ['visitor', ...roles] as const) {
  test(`all screens of the role ${role} handle connection errors, missing fields and empty lists`, async ({
    page,
    server,
    signIn,
  }) => {
    test.slow()
    const errors = collectErrors(page)
    const inFlight = trackRequests(page)
    const problems: string[] = []
    const openedScreens = new Set<Screen>()
    const tappedButtons = new Set<string | undefined>()

    await enlargeText(page, TEXT_SCALE)
    await openApp(page, '/?phone=android&position=120.2,30.2')
    if (role !== 'visitor') await signIn(role)
    await expect(page).toHaveURL(role === 'visitor' ? /#\/pwdlogin$/ : /#\/(?!pwdlogin)\w/)
    const home = new URL(page.url()).hash.slice(1)
    await visitScreensFrom(role, home)
    await visitOtherTiles()

    await server.stripOptional()
    for (const name of openedScreens)
      await visit(name, 'without optional fields', () => openScreen(page, routePath(name)))
    await server.stripOptional(false)

    await server.clearRecords()
    for (const name of openedScreens) await visit(name, 'without records', () => openScreen(page, routePath(name)))
    await server.fail({ path: '/', message: 'out of order' })
    for (const name of openedScreens)
      await visit(name, 'with refused requests', () => openScreen(page, routePath(name)))
    expect(problems).toEqual([])

    /** Visits all screens that can be opened from this one, and then those that can be opened from them. */
    async function visitScreensFrom(start: StartingPoint, startPath: string) {
      for (const [name, [from, ...taps]] of Object.entries(screenPaths) as [Screen, (typeof screenPaths)[Screen]][]) {
        if (from !== start) continue
        const path = routePath(name)
        const lastTap = taps.at(-1)
        const prepare = async () => {
          await openScreen(page, startPath)
          for (const text of taps.slice(0, -1)) await tap(page, text)
        }
        const open = () => (lastTap ? tap(page, lastTap) : openScreen(page, path))
        await visit(name, 'without responses', async () => {
          await prepare()
          // The requests of the previous screen finish before the connection fails.
          await waitUntilStable(page)
          await expect.poll(() => inFlight.size, { intervals: [50] }).toBe(0)
          await server.fail({ path: '/', status: 504 })
          await open()
        })
        // The error may appear a moment after the response, and disappear while the screen retries.
        let failureText = ''
        const shownText = expect.poll(async () => (failureText = await getScreenText(page)), {
          intervals: [50],
          timeout: 1500,
        })
        await shownText.toMatch(/重试|重新加载|–/).catch(() => undefined)
        const failureOutline = await getOutline()
        await server.clearFaults()
        await visit(name, 'after reconnecting', () => simulateReconnect(page).then(() => waitUntilStable(page)))
        const reconnectedOutline = await getOutline()
        const isOpen = page.url().endsWith(`#${path}`)
        await visit(name, 'with records', async () => {
          await prepare()
          await open()
          if (lastTap) await page.waitForURL(({ hash }) => hash === `#${path}`)
        })
        const outline = await getOutline()
        const showsError = /重试|重新加载/.test(failureText) || (failureText.includes('–') && !outline.includes('–'))
        if (!isOpen && !NEED_RESPONSE.includes(name)) problems.push(`${name} does not open without responses`)
        if (isOpen && failureOutline !== outline && !showsError)
          problems.push(`${name} does not show that data is missing`)
        if (isOpen && reconnectedOutline !== outline) problems.push(`${name} does not load its data after reconnecting`)
        await checkTexts(name, TEXT_SCALE)
        await setTextScale(page, MAX_TEXT_SCALE)
        await checkTexts(name, MAX_TEXT_SCALE)
        await setTextScale(page, TEXT_SCALE)
        if (start === role) tappedButtons.add(taps[0])
        openedScreens.add(name)
        await visitScreensFrom(name, path)
      }
    }

    async function checkTexts(name: string, scale: number) {
      const findProblems = async () => [...(await findTextProblems(page)), await findDefect(page, true)].join('')
      // Poll, because moving elements may cover a text for a moment.
      const noProblems = expect.poll(findProblems, { timeout: 5000 }).toBe('')
      await noProblems.catch(async () => problems.push(`${name} with ${scale * 100} % text: ${await findProblems()}`))
    }

    /** Opens the tiles and tabs of the home screen that are missing in `screenPaths`. */
    async function visitOtherTiles() {
      await openScreen(page, home)
      const buttons = page.locator('.kro-home-page-action .page button, .kro-bottom-nav button:not(.active)')
      for (const [index, text] of (await buttons.allInnerTexts()).entries()) {
        const title = text.replace(/^[\d\s]+/, '')
        if (tappedButtons.has(title)) continue
        await visit(title, 'from the home screen', async () => {
          await openScreen(page, home)
          await buttons.nth(index).click()
          await page.waitForURL(({ hash }) => hash !== `#${home}`)
        })
      }
    }

    /** Returns the screen's texts, fields and buttons. Their content is masked, because it may change over time. */
    async function getOutline() {
      const buttons = await page.locator('.kro-bottom-btn').allInnerTexts()
      return [await getScreenText(page), await getFormValues(page), ...buttons].join('\n').replace(/[^\n|–…]+/g, 'x')
    }

    /** Opens a screen, waits until it has loaded, and adds its errors to `problems`. */
    async function visit(name: string, condition: string, open: () => Promise<unknown>) {
      await open().catch(({ message }: Error) => errors.push(message))
      const getDefect = () => (inFlight.size ? 'requests in flight' : findDefect(page, MAY_BE_EMPTY.includes(name)))
      const defect = expect.poll(getDefect, { intervals: [50] })
      await defect.toBe('').catch(async () => errors.push(await getDefect()))
      problems.push(...errors.splice(0).map((error) => `${name} ${condition}: ${error}`))
    }
  })
}

/** Returns a list to which the errors of the page are added. */
function collectErrors(page: Page): string[] {
  const errors: string[] = []
  page.on('pageerror', ({ message }) => errors.push(message))
  // Vue catches errors during rendering and logs them.
  page.on('console', (message) => {
    if (/^(Type|Reference|Range|Syntax)Error/.test(message.text())) errors.push(message.text())
  })
  return errors
}

/** Returns an obvious defect of the page, such as `undefined` in a text, or an empty string. */
function findDefect(page: Page, mayBeEmpty = false): Promise<string> {
  return page.evaluate((canBeEmpty) => {
    const content = document.querySelector<HTMLElement>('.content')
    const text = content?.innerText.trim() ?? ''
    const [invalidText] = /\b(NaN|undefined|null)\b|\[object/.exec(document.body.innerText) ?? []
    if (invalidText) return `"${invalidText}" on the page`
    if (/加载中\.{6}/.test(text)) return 'still loading'
    if (!text && !canBeEmpty && !content?.querySelector('img, canvas, input')) return 'nothing on the page'
    return content && content.scrollWidth > content.clientWidth ? 'wider than the phone' : ''
  }, mayBeEmpty)
}
