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
  show,
  tap,
  textOf,
  getShownMessages,
  type,
  typed,
  watchRequests,
} from './screenActions'
import { screenPaths, type StartingPoint, type Screen } from './screenPaths'

test.use({ actionTimeout: 10_000, navigationTimeout: 15_000 })

/** How people read that a colleague was there before them. */
const CHANGED = /已变更，|刚刚变更/
const NOW = '2024-05-20T10:00:00+08:00'
const all = Object.entries(userActions).flatMap(([name, own]) => [own ?? []].flat().map((way) => ({ name, ...way })))

for (const who of DEMO_ACCOUNTS.map(({ role }) => role)) {
  const own = all.filter(({ from }) => actorOf(from) === who)
  // A few at a time, so that the workers share them.
  for (let first = 0; first < own.length; first += 3) visit(who, own.slice(first, first + 3))
}

function visit(who: DemoRole, own: typeof all) {
  test(`${who} does once: ${own.map(({ name }) => name).join(', ')}`, async ({ page, server, signIn }) => {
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
      for (const meet of [meetFailures, loseLine, correctHimself, leaveUnderWay, comeSecond, restartForOtherTenant]) {
        // Once with a server that gives no more than it must.
        await server.stripOptional(meet === leaveUnderWay && !NEED_OPTIONAL_FIELDS.includes(name))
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

    /** Refused, not heard, and done though only the answer was lost: all in one visit, as the user tries again. */
    async function meetFailures(way: ActionSteps) {
      const { parts = 1, creates, refusal = 'out of order' } = way
      await begin(way)
      const arrived = await arrivals(way)
      const before = await typed(page)

      await test.step('refused in the service’s own words', async () => {
        await fail(way, { message: 'out of order' })
        await send(way)
        await staysAsItWas(1, refusal)
      })
      await test.step('not heard', async () => {
        await fail(way, { status: 503 })
        await send(way, { again: true })
        await staysAsItWas(2)
      })
      await test.step('done without an answer', async () => {
        const heard = await recordMessages(page)
        await fail(way, { status: 504, done: true, delay: 500 })
        await send(way, { again: true, twice: true })
        if (creates) await answer('是')
        await server.waitForFaults()
        await isIdle()
        expect(await arrived(), 'times sent').toBe(3 * parts)
        if (!creates) {
          // A failure may be told only where it does no harm to send the same again.
          if (await failureOf()) await send(way, { again: true })
          await isIdle()
          expect(await failureOf()).toBe('')
          expect(await heard(), 'nobody else has changed anything').not.toMatch(CHANGED)
          return isUpToDate()
        }
        await send(way, { again: true })
        await answer('否')
        expect(await arrived(), 'times sent').toBe(3 * parts)
        expect(await heard(), 'nobody else has changed anything').not.toMatch(CHANGED)
      })

      async function staysAsItWas(times: number, words = '.') {
        await server.waitForFaults()
        const failure = new RegExp(`^(?!.*成功).*${words}`)
        await expect
          .poll(() => getShownMessages(page), { message: 'somebody tells him', intervals: [50] })
          .toMatch(failure)
        await isIdle()
        expect(await typed(page), 'what was typed').toBe(before)
        expect(await arrived(), 'times sent').toBe(times * parts)
      }
    }

    /** It arrives, but neither its answer nor a look gets through. Then the line is back, and he tries again. */
    async function loseLine(way: ActionSteps) {
      if (way.creates || way.isNew) return
      await begin(way)
      const heard = await recordMessages(page)
      await sendIntoSilence(way)
      const [first = ''] = way.again ?? way.send
      if (await page.getByRole('button', { name: first, exact: true }).first().isVisible()) {
        // Who learns that it is done is asked nothing more.
        await send(way, { again: true }).catch(() => undefined)
        await isIdle()
        expect(await failureOf()).toBe('')
      }
      // What his own try has changed may be pointed out to him.
      expect(await heard(), 'nobody else has changed anything').not.toMatch(/已变更，/)
      await isUpToDate()
    }

    /** The same, but he corrects himself before he tries again. */
    async function correctHimself(way: ActionSteps) {
      const last = way.fill?.filter((step) => typeof step === 'object').pop()
      const [name, text] = Object.entries(last ?? {}).pop() ?? []
      if (way.creates || way.isNew || !name || !text) return
      await begin(way)
      const place = await textOf(page)
      await sendIntoSilence(way)
      if (!(await fieldOf(page, name).isVisible())) return
      await type(page, name, Number(text) ? String(Number(text) + 1) : `${text}等`)
      const heard = await recordMessages(page)
      await send(way, { again: true })
      await isIdle()
      // Whoever is shown first what has become of his last try taps once more.
      const isAsked = (await heard()).includes('先前的提交已成功') && (await fieldOf(page, name).isVisible())
      if (isAsked) await send(way, { again: true })
      await isIdle()
      expect(await failureOf()).toBe('')
      expect(await textOf(page), 'he is through, or led back').not.toBe(place)
      await isUpToDate()
    }

    async function sendIntoSilence(way: ActionSteps) {
      const isIt = ({ pathname }: URL) => pathname.startsWith(pathOf(way.to))
      await page.route(isIt, async (route) => {
        if (route.request().method() === 'GET') return route.continue()
        await route.fetch()
        await page.context().setOffline(true)
        await route.abort()
      })
      await send(way)
      await isIdle()
      await page.unrouteAll()
      await page.context().setOffline(false)
      const retry = page.getByRole('button', { name: '重试', exact: true })
      if (await retry.isVisible()) await retry.click()
      await isIdle()
    }

    async function leaveUnderWay(way: ActionSteps) {
      await begin(way)
      const arrived = await arrivals(way)
      await fail(way, { held: true })
      await send(way)
      await server.waitForFaults()
      expect(await getShownMessages(page), 'nothing counts as done yet').not.toContain('成功')
      const place = page.url()
      // A home is left by its tabs. The way back would leave the client.
      if (way.from === who) await show(page, '/about')
      for (let times = 0; times < 4 && page.url() === place; times += 1) {
        await page.goBack()
        await page.waitForURL((url) => url.href !== place, { timeout: 700 }).catch(() => undefined)
        // Closing a layer brings the address back.
        await waitUntilStable(page)
      }
      const next = page.url()
      expect(next, 'he has left').not.toBe(place)
      await server.mend()
      await isIdle()
      expect(page.url(), 'nothing leads him away').toBe(next)
      await isUpToDate()
      expect(await arrived(), 'times sent').toBe(way.parts ?? 1)
    }

    /** Somebody else does the same a moment before. */
    async function comeSecond(way: ActionSteps) {
      if (way.creates || way.isNew) return
      await begin(way)
      const isIt = ({ pathname }: URL) => pathname.startsWith(pathOf(way.to))
      await page.route(isIt, async (route) => {
        if (route.request().method() !== 'GET') await route.fetch()
        await route.continue()
      })
      await send(way)
      await isIdle()
      expect(await failureOf()).toBe('')
      await isUpToDate()
    }

    /** The client ends before it is sent: what was filled in comes back whole, or is gone. */
    async function restartForOtherTenant(way: ActionSteps) {
      if (!way.fill) return
      await begin(way)
      const place = page.url()
      // A figure shows its zeros only while it is being typed.
      const look = async () => [(await typed(page)).replace(/\.0+\b/g, ''), await textOf(page)]
      const before = await look()
      await page.reload()
      const hasSavedDraft = await page.evaluate(() => localStorage.getItem('savepoint') !== null)
      await page.waitForURL(hasSavedDraft ? place : ({ hash }) => hash === `#${home}`)
      if (hasSavedDraft) await expect.poll(look, { message: 'all is as it was' }).toEqual(before)
    }

    /** Opens the form anew, with the records as they were, and fills it in. */
    async function begin({ from, given = [], fill = [] }: ActionSteps) {
      await show(page, '/about')
      await server.restoreRecords()
      for (const change of given) await server.changeOne(...change)
      await page.reload()
      await page.waitForURL(({ hash }) => hash === `#${home}`)
      await reach(from)
      for (const step of fill) {
        await isIdle()
        if (typeof step === 'string') await tap(page, step)
        else for (const [name, text] of Object.entries(step)) await type(page, name, text)
      }
      await isIdle()
    }

    async function reach(place: StartingPoint) {
      if (place === who) return show(page, home)
      const [from, ...taps] = screenPaths[place as Screen]
      await reach(from)
      for (const text of taps) {
        // While the next screen is loading, rows of the last one may be called alike.
        await isIdle()
        await tap(page, text)
      }
      const path = routePath(place as Screen)
      if (taps.length) await page.waitForURL(({ hash }) => hash === `#${path}`)
      else await show(page, path)
    }

    async function send({ send: taps, again: other = taps }: ActionSteps, { again = false, twice = false } = {}) {
      // What was said before proves nothing.
      await page.locator('.kro-snack-bar').evaluateAll((bars: HTMLElement[]) => bars.forEach((bar) => bar.click()))
      const steps = again ? other : taps
      for (const [at, text] of steps.entries()) await tap(page, text, { twice: twice && at === steps.length - 1 })
    }

    async function answer(text: '是' | '否') {
      const question = page.getByRole('dialog').filter({ hasText: '没有收到回复' })
      await question.getByRole('button', { name: text, exact: true }).click()
      await expect(question).toBeHidden()
    }

    /** Waits until all answers are there and nothing keeps the user waiting any more. */
    async function isIdle() {
      await waitUntilStable(page)
      await expect
        .poll(() => (asked.size ? 'requests' : getBusyElements(page)), {
          message: 'nothing stays busy',
          intervals: [50],
        })
        .toBe('')
    }

    /** The failure that is in view. */
    async function failureOf() {
      return (await page.locator('.kro-snack-bar.error:not(.snack-leave-active)').allInnerTexts()).join()
    }

    /** What is in view is what a fresh look shows. */
    async function isUpToDate() {
      const here = new URL(page.url()).hash.slice(1)
      await expect(async () => {
        await isIdle()
        const seen = await textOf(page)
        await show(page, '/about')
        await show(page, here)
        await isIdle()
        expect(await textOf(page), 'the new state is in view').toBe(seen)
      }).toPass({ timeout: 9000 })
    }

    function fail({ to }: ActionSteps, fault: object) {
      return server.fail({ path: pathOf(to), writesOnly: true, times: 1, ...fault })
    }

    /** Tells how often the server has got it since now. */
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
