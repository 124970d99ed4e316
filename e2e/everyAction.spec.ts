import { DEMO_ACCOUNTS, type DemoRole } from '../devserver/accounts'
import { pathOf } from '../devserver/app'
import { routePath } from '../src/config/routeNames'
import { userActions, NEED_OPTIONAL_FIELDS, type ActionSteps } from './userActions'
import { expect, openApp, test, useEdition } from './fixtures'
import {
  getBusyElements,
  fieldOf,
  recordMessages,
  waitUntilStable,
  openScreen,
  tap,
  getScreenText,
  getShownMessages,
  type,
  getFormValues,
  watchRequests,
} from './screenActions'
import { screenPaths, type StartingPoint, type Screen } from './screenPaths'

test.use({ actionTimeout: 10_000, navigationTimeout: 15_000 })

/** Matches the messages about a change by another user. */
const CHANGED = /已变更，|刚刚变更/
const NOW = '2024-05-20T10:00:00+08:00'
const all = Object.entries(userActions).flatMap(([name, own]) => [own ?? []].flat().map((way) => ({ name, ...way })))

for (const who of DEMO_ACCOUNTS.map(({ role }) => role)) {
  const own = all.filter(({ from }) => actorOf(from) === who)
  // Three actions per test, so that the parallel workers share them.
  for (let first = 0; first < own.length; first += 3) visit(who, own.slice(first, first + 3))
}

function visit(who: DemoRole, own: typeof all) {
  test(`${who} sends each action exactly once: ${own.map(({ name }) => name).join(', ')}`, async ({
    page,
    server,
    signIn,
  }) => {
    test.slow()
    const found: string[] = []
    const asked = watchRequests(page)
    await server.reset(NOW)
    await page.clock.setFixedTime(NOW)
    if (who === 'zel') await useEdition(page, who)
    await openApp(page, '/?phone=android&position=120.2144,30.1532')
    await signIn(who)
    await expect(page).toHaveURL(/#\/(?!pwdlogin)\w/)
    const home = new URL(page.url()).hash.slice(1)
    await server.saveRecords()
    for (const { name, ...way } of own) {
      for (const meet of [
        retryAfterFailures,
        loseConnection,
        editBeforeRetry,
        leaveWhilePending,
        followOtherUser,
        restartBeforeSending,
      ]) {
        // In one of these runs, the server leaves out all optional fields.
        await server.stripOptional(meet === leaveWhilePending && !NEED_OPTIONAL_FIELDS.includes(name))
        const title = `${name} from ${way.from}, ${meet.name}`
        await test
          .step(title, () => meet(way))
          .catch(async ({ stack }: Error) => {
            found.push(`${title}: ${stack}`)
            await page.screenshot({ path: test.info().outputPath(`${title}.png`) })
            await server.clearFaults()
          })
        await page.unrouteAll()
      }
    }
    expect(found).toEqual([])

    /**
     * The server refuses the action, then is unreachable, then carries it out without a response. The user retries on
     * the same page.
     */
    async function retryAfterFailures(way: ActionSteps) {
      const { parts = 1, creates, refusal = 'out of order' } = way
      await begin(way)
      const arrived = await arrivals(way)
      const before = await getFormValues(page)

      await test.step('the service refuses with its own message', async () => {
        await fail(way, { message: 'out of order' })
        await send(way)
        await expectUnchanged(1, refusal)
      })
      await test.step('the service is unavailable', async () => {
        await fail(way, { status: 503 })
        await send(way, { again: true })
        await expectUnchanged(2)
      })
      await test.step('the action succeeds without a response', async () => {
        const heard = await recordMessages(page)
        await fail(way, { status: 504, done: true, delay: 500 })
        await send(way, { again: true, twice: true })
        if (creates) await answer('是')
        await server.waitForFaults()
        await waitUntilIdle()
        expect(await arrived(), 'times sent').toBe(3 * parts)
        if (!creates) {
          // An error message is acceptable only if sending the same action again does no harm.
          if (await getShownError()) await send(way, { again: true })
          await waitUntilIdle()
          expect(await getShownError()).toBe('')
          expect(await heard(), 'nobody else has changed anything').not.toMatch(CHANGED)
          return expectUpToDate()
        }
        await send(way, { again: true })
        await answer('否')
        expect(await arrived(), 'times sent').toBe(3 * parts)
        expect(await heard(), 'nobody else has changed anything').not.toMatch(CHANGED)
      })

      async function expectUnchanged(times: number, words = '.') {
        await server.waitForFaults()
        const failure = new RegExp(`^(?!.*成功).*${words}`)
        await expect
          .poll(() => getShownMessages(page), { message: 'somebody tells him', intervals: [50] })
          .toMatch(failure)
        await waitUntilIdle()
        expect(await getFormValues(page), 'what was typed').toBe(before)
        expect(await arrived(), 'times sent').toBe(times * parts)
      }
    }

    /** The action arrives, but the connection breaks before the response. Back online, the user retries. */
    async function loseConnection(way: ActionSteps) {
      if (way.creates || way.isNew) return
      await begin(way)
      const heard = await recordMessages(page)
      await sendWithoutResponse(way)
      const [first = ''] = way.again ?? way.send
      if (await page.getByRole('button', { name: first, exact: true }).first().isVisible()) {
        // Some taps may fail, because the app no longer asks for a confirmation once it knows that the action is done.
        await send(way, { again: true }).catch(() => undefined)
        await waitUntilIdle()
        expect(await getShownError()).toBe('')
      }
      // The app may point out changes that the user's own attempt has made (刚刚变更).
      expect(await heard(), 'nobody else has changed anything').not.toMatch(/已变更，/)
      await expectUpToDate()
    }

    /** The response is lost as well, but the user edits a field before they retry. */
    async function editBeforeRetry(way: ActionSteps) {
      const last = way.fill?.filter((step) => typeof step === 'object').pop()
      const [name, text] = Object.entries(last ?? {}).pop() ?? []
      if (way.creates || way.isNew || !name || !text) return
      await begin(way)
      const place = await getScreenText(page)
      await sendWithoutResponse(way)
      if (!(await fieldOf(page, name).isVisible())) return
      await type(page, name, Number(text) ? String(Number(text) + 1) : `${text}等`)
      const heard = await recordMessages(page)
      await send(way, { again: true })
      await waitUntilIdle()
      // If the app first reports that the previous attempt succeeded, the user has to send again.
      const isAsked = (await heard()).includes('先前的提交已成功') && (await fieldOf(page, name).isVisible())
      if (isAsked) await send(way, { again: true })
      await waitUntilIdle()
      expect(await getShownError()).toBe('')
      expect(await getScreenText(page), 'he is through, or led back').not.toBe(place)
      await expectUpToDate()
    }

    async function sendWithoutResponse(way: ActionSteps) {
      const isIt = ({ pathname }: URL) => pathname.startsWith(pathOf(way.to))
      await page.route(isIt, async (route) => {
        if (route.request().method() === 'GET') return route.continue()
        await route.fetch()
        await page.context().setOffline(true)
        await route.abort()
      })
      await send(way)
      await waitUntilIdle()
      await page.unrouteAll()
      await page.context().setOffline(false)
      const retry = page.getByRole('button', { name: '重试', exact: true })
      if (await retry.isVisible()) await retry.click()
      await waitUntilIdle()
    }

    async function leaveWhilePending(way: ActionSteps) {
      await begin(way)
      const arrived = await arrivals(way)
      await fail(way, { held: true })
      await send(way)
      await server.waitForFaults()
      expect(await getShownMessages(page), 'nothing counts as done yet').not.toContain('成功')
      const place = page.url()
      // Going back from a home screen would leave the app, so open another page instead.
      if (way.from === who) await openScreen(page, '/about')
      for (let times = 0; times < 4 && page.url() === place; times += 1) {
        await page.goBack()
        await page.waitForURL((url) => url.href !== place, { timeout: 700 }).catch(() => undefined)
        // If going back has only closed a dialog, the app restores the URL.
        await waitUntilStable(page)
      }
      const next = page.url()
      expect(next, 'he has left').not.toBe(place)
      await server.mend()
      await waitUntilIdle()
      expect(page.url(), 'nothing leads him away').toBe(next)
      await expectUpToDate()
      expect(await arrived(), 'times sent').toBe(way.parts ?? 1)
    }

    /** Another user performs the same action a moment earlier. */
    async function followOtherUser(way: ActionSteps) {
      if (way.creates || way.isNew) return
      await begin(way)
      const isIt = ({ pathname }: URL) => pathname.startsWith(pathOf(way.to))
      await page.route(isIt, async (route) => {
        if (route.request().method() !== 'GET') await route.fetch()
        await route.continue()
      })
      await send(way)
      await waitUntilIdle()
      expect(await getShownError()).toBe('')
      await expectUpToDate()
    }

    /** The app restarts before the form is sent. It restores the draft completely or not at all. */
    async function restartBeforeSending(way: ActionSteps) {
      if (!way.fill) return
      await begin(way)
      const place = page.url()
      // Number fields show trailing zeros only while the user edits them.
      const look = async () => [(await getFormValues(page)).replace(/\.0+\b/g, ''), await getScreenText(page)]
      const before = await look()
      await page.reload()
      const hasSavedDraft = await page.evaluate(() => localStorage.getItem('savepoint') !== null)
      await page.waitForURL(hasSavedDraft ? place : ({ hash }) => hash === `#${home}`)
      if (hasSavedDraft) await expect.poll(look, { message: 'all is as it was' }).toEqual(before)
    }

    /** Restores the records, opens the form again and fills it in. */
    async function begin({ from, given = [], fill = [] }: ActionSteps) {
      await openScreen(page, '/about')
      await server.restoreRecords()
      for (const change of given) await server.changeOne(...change)
      await page.reload()
      await page.waitForURL(({ hash }) => hash === `#${home}`)
      await reach(from)
      for (const step of fill) {
        await waitUntilIdle()
        if (typeof step === 'string') await tap(page, step)
        else for (const [name, text] of Object.entries(step)) await type(page, name, text)
      }
      await waitUntilIdle()
    }

    async function reach(place: StartingPoint) {
      if (place === who) return openScreen(page, home)
      const [from, ...taps] = screenPaths[place as Screen]
      await reach(from)
      for (const text of taps) {
        // Until the next screen has loaded, the previous one may show rows with the same name.
        await waitUntilIdle()
        await tap(page, text)
      }
      const path = routePath(place as Screen)
      if (taps.length) await page.waitForURL(({ hash }) => hash === `#${path}`)
      else await openScreen(page, path)
    }

    async function send({ send: taps, again: other = taps }: ActionSteps, { again = false, twice = false } = {}) {
      // Close earlier messages, so that only new ones count.
      await page.locator('.kro-snack-bar').evaluateAll((bars: HTMLElement[]) => bars.forEach((bar) => bar.click()))
      const steps = again ? other : taps
      for (const [at, text] of steps.entries()) await tap(page, text, { twice: twice && at === steps.length - 1 })
    }

    async function answer(text: '是' | '否') {
      const question = page.getByRole('dialog').filter({ hasText: '没有收到回复' })
      await question.getByRole('button', { name: text, exact: true }).click()
      await expect(question).toBeHidden()
    }

    /** Waits until all requests have finished and no element is busy. */
    async function waitUntilIdle() {
      await waitUntilStable(page)
      await expect
        .poll(() => (asked.size ? 'requests' : getBusyElements(page)), {
          message: 'nothing stays busy',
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
      const here = new URL(page.url()).hash.slice(1)
      await expect(async () => {
        await waitUntilIdle()
        const seen = await getScreenText(page)
        await openScreen(page, '/about')
        await openScreen(page, here)
        await waitUntilIdle()
        expect(await getScreenText(page), 'the new state is in view').toBe(seen)
      }).toPass({ timeout: 9000 })
    }

    function fail({ to }: ActionSteps, fault: object) {
      return server.fail({ path: pathOf(to), writesOnly: true, times: 1, ...fault })
    }

    /** Returns a function that counts how often the server has received the action since this call. */
    async function arrivals({ to }: ActionSteps) {
      const count = async () =>
        (await server.requests()).filter(({ method, gateway, path }) => {
          return method !== 'GET' && `${gateway && '/'}${gateway}${path}`.startsWith(pathOf(to))
        }).length
      const before = await count()
      return async () => (await count()) - before
    }
  })
}

function actorOf(place: StartingPoint): DemoRole | undefined {
  return place in screenPaths ? actorOf(screenPaths[place as Screen][0]) : (place as DemoRole)
}
