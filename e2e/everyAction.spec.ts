import { DEMO_ACCOUNTS, type DemoRole } from '../devserver/accounts'
import { pathOf } from '../devserver/app'
import type { Fault } from '../devserver/faults'
import { routePath } from '../src/config/routeNames'
import { NEED_OPTIONAL_FIELDS, userActions, type ActionSteps } from './userActions'
import { expect, openApp, switchEdition, test } from './fixtures'
import {
  fillField,
  getBusyElements,
  getField,
  getFormValues,
  getScreenText,
  getShownMessages,
  openScreen,
  recordMessages,
  tap,
  trackRequests,
  waitUntilStable,
} from './screenActions'
import { screenPaths, type Screen, type StartingPoint } from './screenPaths'

test.use({ actionTimeout: 10_000, navigationTimeout: 15_000 })

/** Matches the messages that a record has changed. */
const CHANGED = /已变更，|刚刚变更/
const NOW = '2024-05-20T10:00:00+08:00'
const allActions = Object.entries(userActions).flatMap(([name, steps]) =>
  [steps ?? []].flat().map((action) => ({ name, ...action })),
)

for (const { role } of DEMO_ACCOUNTS) {
  const actions = allActions.filter(({ from }) => getRole(from) === role)
  // Three actions per test, so that the parallel workers share them.
  for (let first = 0; first < actions.length; first += 3) testActions(role, actions.slice(first, first + 3))
}

function testActions(role: DemoRole, actions: typeof allActions) {
  test(`the actions of the role ${role} handle errors, lost connections, restarts and other users: ${actions.map(({ name }) => name).join(', ')}`, async ({
    page,
    server,
    signIn,
  }) => {
    test.slow()
    const failures: string[] = []
    const inFlight = trackRequests(page)
    await server.reset(NOW)
    await page.clock.setFixedTime(NOW)
    if (role === 'zel') await switchEdition(page, role)
    await openApp(page, '/?phone=android&position=120.2144,30.1532')
    await signIn(role)
    await expect(page).toHaveURL(/#\/(?!pwdlogin)\w/)
    const home = new URL(page.url()).hash.slice(1)
    await server.saveRecords()
    for (const { name, ...action } of actions) {
      for (const scenario of [
        retryAfterFailures,
        loseConnection,
        editBeforeRetry,
        leaveWhilePending,
        sendAfterOtherUser,
        restartBeforeSending,
      ]) {
        // In one of these scenarios, the server sends null for all optional fields.
        await server.stripOptional(scenario === leaveWhilePending && !NEED_OPTIONAL_FIELDS.includes(name))
        const title = `${name} from ${action.from}, ${scenario.name}`
        await test
          .step(title, () => scenario(action))
          .catch(async ({ stack }: Error) => {
            failures.push(`${title}: ${stack}`)
            await page.screenshot({ path: test.info().outputPath(`${title}.png`) })
            await server.clearFaults()
          })
        await page.unrouteAll()
      }
    }
    expect(failures).toEqual([])

    /**
     * The server refuses the action, is then unavailable, and finally performs it without a response. The user retries
     * on the same page each time.
     */
    async function retryAfterFailures(action: ActionSteps) {
      const { requestCount = 1, confirmsResend, refusal = 'out of order' } = action
      await prepare(action)
      const countRequests = await createRequestCounter(action)
      const formValues = await getFormValues(page)

      await test.step('the service refuses with its own message', async () => {
        await fail(action, { message: 'out of order' })
        await send(action)
        await expectUnchanged(1, refusal)
      })
      await test.step('the service is unavailable', async () => {
        await fail(action, { status: 503 })
        await send(action, { isRetry: true })
        await expectUnchanged(2)
      })
      await test.step('the action succeeds without a response', async () => {
        const getRecordedMessages = await recordMessages(page)
        await fail(action, { status: 504, processed: true, delay: 500 })
        await send(action, { isRetry: true, twice: true })
        if (confirmsResend) await confirmResend('是')
        await server.waitForFaults()
        await waitUntilIdle()
        expect(await countRequests(), 'requests sent').toBe(3 * requestCount)
        if (!confirmsResend) {
          // An error message is acceptable only if the action can then be sent again without another error.
          if (await getShownError()) await send(action, { isRetry: true })
          await waitUntilIdle()
          expect(await getShownError()).toBe('')
          expect(await getRecordedMessages(), 'no message about another user').not.toMatch(CHANGED)
          return expectUpToDate()
        }
        await send(action, { isRetry: true })
        await confirmResend('否')
        expect(await countRequests(), 'requests sent').toBe(3 * requestCount)
        expect(await getRecordedMessages(), 'no message about another user').not.toMatch(CHANGED)
      })

      /** Expects an error message, and a form with the user's input. */
      async function expectUnchanged(attempts: number, message = '.') {
        await server.waitForFaults()
        const failure = new RegExp(`^(?!.*成功).*${message}`)
        await expect.poll(() => getShownMessages(page), { message: 'error message', intervals: [50] }).toMatch(failure)
        await waitUntilIdle()
        expect(await getFormValues(page), 'input of the user').toBe(formValues)
        expect(await countRequests(), 'requests sent').toBe(attempts * requestCount)
      }
    }

    /** The action arrives, but the connection breaks before the response. Back online, the user retries. */
    async function loseConnection(action: ActionSteps) {
      if (action.confirmsResend || action.findsCreated) return
      await prepare(action)
      const getRecordedMessages = await recordMessages(page)
      await sendWithoutResponse(action)
      const [firstTap = ''] = action.retry ?? action.send
      if (await page.getByRole('button', { name: firstTap, exact: true }).first().isVisible()) {
        // Some taps may fail, because the app asks for no confirmation once it knows that the action has succeeded.
        await send(action, { isRetry: true }).catch(() => undefined)
        await waitUntilIdle()
        expect(await getShownError()).toBe('')
      }
      // The app may point out changes that the user's own attempt has made (刚刚变更).
      expect(await getRecordedMessages(), 'no message about another user').not.toMatch(/已变更，/)
      await expectUpToDate()
    }

    /** The connection breaks as in `loseConnection`, but the user edits a field before they retry. */
    async function editBeforeRetry(action: ActionSteps) {
      const lastInput = action.fill?.filter((step) => typeof step === 'object').pop()
      const [name, text] = Object.entries(lastInput ?? {}).pop() ?? []
      if (action.confirmsResend || action.findsCreated || !name || !text) return
      await prepare(action)
      const previousText = await getScreenText(page)
      await sendWithoutResponse(action)
      if (!(await getField(page, name).isVisible())) return
      await fillField(page, name, Number(text) ? String(Number(text) + 1) : `${text}等`)
      const getRecordedMessages = await recordMessages(page)
      await send(action, { isRetry: true })
      await waitUntilIdle()
      // If the app first reports that the previous attempt succeeded, the user has to send again.
      const hasSucceeded = (await getRecordedMessages()).includes('先前的提交已成功')
      if (hasSucceeded && (await getField(page, name).isVisible())) await send(action, { isRetry: true })
      await waitUntilIdle()
      expect(await getShownError()).toBe('')
      expect(await getScreenText(page), 'the form has closed').not.toBe(previousText)
      await expectUpToDate()
    }

    /** Sends the action over a connection that breaks before the response arrives, and then reconnects. */
    async function sendWithoutResponse(action: ActionSteps) {
      await page.route(getUrlFilter(action), async (route) => {
        if (route.request().method() === 'GET') return route.continue()
        await route.fetch()
        await page.context().setOffline(true)
        await route.abort()
      })
      await send(action)
      await waitUntilIdle()
      await page.unrouteAll()
      await page.context().setOffline(false)
      const retry = page.getByRole('button', { name: '重试', exact: true })
      if (await retry.isVisible()) await retry.click()
      await waitUntilIdle()
    }

    /** The user leaves the screen before the response has arrived. */
    async function leaveWhilePending(action: ActionSteps) {
      await prepare(action)
      const countRequests = await createRequestCounter(action)
      await fail(action, { blocked: true })
      await send(action)
      await server.waitForFaults()
      expect(await getShownMessages(page), 'no success message yet').not.toContain('成功')
      const actionUrl = page.url()
      // Going back from a home screen would leave the app, so open another page instead.
      if (action.from === role) await openScreen(page, '/about')
      for (let attempt = 0; attempt < 4 && page.url() === actionUrl; attempt += 1) {
        await page.goBack()
        await page.waitForURL((url) => url.href !== actionUrl, { timeout: 700 }).catch(() => undefined)
        // If going back has only closed a dialog, the app restores the URL.
        await waitUntilStable(page)
      }
      const nextUrl = page.url()
      expect(nextUrl, 'the user has left').not.toBe(actionUrl)
      await server.clearFaultsAfterUse()
      await waitUntilIdle()
      expect(page.url(), 'the next screen stays open').toBe(nextUrl)
      await expectUpToDate()
      expect(await countRequests(), 'requests sent').toBe(action.requestCount ?? 1)
    }

    /** Another user performs the same action a moment earlier. */
    async function sendAfterOtherUser(action: ActionSteps) {
      if (action.confirmsResend || action.findsCreated) return
      await prepare(action)
      await page.route(getUrlFilter(action), async (route) => {
        if (route.request().method() !== 'GET') await route.fetch()
        await route.continue()
      })
      await send(action)
      await waitUntilIdle()
      expect(await getShownError()).toBe('')
      await expectUpToDate()
    }

    /** The app restarts before the form is sent. It restores the draft completely or not at all. */
    async function restartBeforeSending(action: ActionSteps) {
      if (!action.fill) return
      await prepare(action)
      const formUrl = page.url()
      // Number fields add trailing zeros after typing, but a restored form doesn't have them.
      const getContent = async () => [(await getFormValues(page)).replace(/\.0+\b/g, ''), await getScreenText(page)]
      const before = await getContent()
      await page.reload()
      const hasSavedDraft = await page.evaluate(() => localStorage.getItem('savepoint') !== null)
      await page.waitForURL(hasSavedDraft ? formUrl : ({ hash }) => hash === `#${home}`)
      if (hasSavedDraft) await expect.poll(getContent, { message: 'the restored form' }).toEqual(before)
    }

    /** Restores the records, opens the form again and fills it in. */
    async function prepare({ from, changes = [], fill = [] }: ActionSteps) {
      await openScreen(page, '/about')
      await server.restoreRecords()
      for (const change of changes) await server.changeOne(...change)
      // Forget the reports of the previous scenario, because the app limits how often users can report something.
      await page.evaluate(() => {
        for (const key of Object.keys(localStorage)) if (/^last(Report|Alter)/.test(key)) localStorage.removeItem(key)
      })
      await page.reload()
      await page.waitForURL(({ hash }) => hash === `#${home}`)
      await openFromHome(from)
      for (const step of fill) {
        await waitUntilIdle()
        if (typeof step === 'string') await tap(page, step)
        else for (const [name, text] of Object.entries(step)) await fillField(page, name, text)
      }
      await waitUntilIdle()
    }

    /** Opens a screen as `screenPaths` describes, starting from the home screen. */
    async function openFromHome(target: StartingPoint) {
      if (target === role) return openScreen(page, home)
      const [from, ...taps] = screenPaths[target as Screen]
      await openFromHome(from)
      for (const text of taps) {
        // Until the next screen has loaded, the previous one may show rows with the same name.
        await waitUntilIdle()
        await tap(page, text)
      }
      const path = routePath(target as Screen)
      if (taps.length) await page.waitForURL(({ hash }) => hash === `#${path}`)
      else await openScreen(page, path)
    }

    /** Taps the buttons that send the action. With `twice`, the last tap is a double tap. */
    async function send({ send: taps, retry = taps }: ActionSteps, { isRetry = false, twice = false } = {}) {
      // Close earlier messages, so that only new ones count.
      await page.locator('.kro-snack-bar').evaluateAll((bars: HTMLElement[]) => bars.forEach((bar) => bar.click()))
      const steps = isRetry ? retry : taps
      for (const [index, text] of steps.entries()) await tap(page, text, { twice: twice && index === steps.length - 1 })
    }

    /** Answers the question whether to send the request again. */
    async function confirmResend(answer: '是' | '否') {
      const question = page.getByRole('dialog').filter({ hasText: '没有收到回复' })
      await question.getByRole('button', { name: answer, exact: true }).click()
      await expect(question).toBeHidden()
    }

    /** Waits until all requests have finished and no element is busy. */
    async function waitUntilIdle() {
      await waitUntilStable(page)
      await expect
        .poll(() => (inFlight.size ? 'requests' : getBusyElements(page)), {
          message: 'requests in flight or busy elements',
          intervals: [50],
        })
        .toBe('')
    }

    /** Returns the error message that is shown, or an empty string. */
    async function getShownError() {
      return (await page.locator('.kro-snack-bar.error:not(.snack-leave-active)').allInnerTexts()).join()
    }

    /** Checks that the page shows the same data as after it is reopened. */
    async function expectUpToDate() {
      const path = new URL(page.url()).hash.slice(1)
      await expect(async () => {
        await waitUntilIdle()
        const shownText = await getScreenText(page)
        await openScreen(page, '/about')
        await openScreen(page, path)
        await waitUntilIdle()
        expect(await getScreenText(page), 'text after reopening').toBe(shownText)
      }).toPass({ timeout: 9000 })
    }

    function fail({ endpoint }: ActionSteps, fault: Partial<Fault>) {
      return server.fail({ path: pathOf(endpoint), writesOnly: true, times: 1, ...fault })
    }

    /** Returns a function that counts how often the server has received the action since this call. */
    async function createRequestCounter({ endpoint }: ActionSteps) {
      const count = async () =>
        (await server.requests()).filter(({ method, gateway, path }) => {
          return method !== 'GET' && `${gateway && '/'}${gateway}${path}`.startsWith(pathOf(endpoint))
        }).length
      const before = await count()
      return async () => (await count()) - before
    }
  })
}

/** Returns the role whose home screen leads to this screen. */
function getRole(start: StartingPoint): DemoRole | 'visitor' {
  return start in screenPaths ? getRole(screenPaths[start as Screen][0]) : (start as DemoRole | 'visitor')
}

/** Returns a filter for the URLs of the action's requests. */
function getUrlFilter({ endpoint }: ActionSteps): (url: URL) => boolean {
  return ({ pathname }) => pathname.startsWith(pathOf(endpoint))
}
