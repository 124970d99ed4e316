import {
  expect,
  test as base,
  type APIRequestContext,
  type BrowserContext,
  type Locator,
  type Page,
} from '@playwright/test'
import { DEMO_PASSWORD, demoMobileNo, type DemoRole } from '../devserver/accounts'
import type { Fault } from '../devserver/faults'
import type { LoggedRequest } from '../devserver/requestLog'
import { E2E_START_TIME } from '../devserver/world/clock'
import { removeNewerApis } from './olderPhone'
import { doubleTap } from './screenActions'

/** Controls the local server. Each test has its own world, which is a separate set of records. */
export class Server {
  constructor(private readonly api: APIRequestContext) {}

  /** Delays the requests to a path, or makes them fail. */
  async fail(fault: Fault): Promise<void> {
    await this.api.post('/__test__/faults', { data: fault })
  }
  /** Makes the server send null for the optional fields of its responses. */
  async stripOptional(stripsOptional = true): Promise<void> {
    await this.api.put('/__test__/strip-optional', { data: { stripsOptional } })
  }
  /**
   * Waits until every fault has affected a request or, with `times`, that many requests. Texts on the page can't prove
   * that, because they may be older.
   */
  async waitForFaults(): Promise<void> {
    const getPendingFaults = async () => {
      const faults: Fault[] = (await (await this.api.get('/__test__/faults')).json()).data
      return faults.filter(({ triggered, times = 0 }) => !triggered || times > 0)
    }
    await expect.poll(getPendingFaults, { intervals: [50] }).toEqual([])
  }
  /** Ends all faults, after each of them has affected a request. */
  async clearFaultsAfterUse(): Promise<void> {
    await this.waitForFaults()
    await this.clearFaults()
  }
  /** Ends all faults immediately. */
  async clearFaults(): Promise<void> {
    await this.api.delete('/__test__/faults')
  }
  /** Moves the server's clock forward. */
  async advanceTime(milliseconds: number): Promise<void> {
    await this.api.put('/__test__/clock', { data: { advance: milliseconds } })
  }
  /** Resets all records, removes all faults and sets the server's clock to this time. */
  async reset(now: string): Promise<void> {
    await this.api.post('/__test__/reset', { data: { now } })
  }
  async setTime(now: string): Promise<void> {
    await this.api.put('/__test__/clock', { data: { now } })
  }
  async replace(kind: string, records: object[]): Promise<void> {
    await this.api.delete(`/__test__/records/${kind}`)
    for (const data of records) await this.add(kind, data)
  }
  async add(kind: string, data: object): Promise<void> {
    await this.api.post(`/__test__/records/${kind}`, { data })
  }
  async change(kind: string, id: string, fields: object): Promise<void> {
    await this.api.patch(`/__test__/records/${kind}/${id}`, { data: fields })
  }
  /** Changes the first record whose fields match `which`. */
  async changeOne(kind: string, which: object, fields: object): Promise<void> {
    const reply = await this.api.patch(`/__test__/records/${kind}`, { data: { which, fields } })
    expect(reply.ok(), `one of the ${kind}`).toBe(true)
  }
  async records<T>(kind: string): Promise<T[]> {
    return (await (await this.api.get(`/__test__/records/${kind}`)).json()).data
  }
  /** Removes all records except those that users need in order to sign in, or to apply to a plant. */
  async clearRecords(): Promise<void> {
    await this.api.delete('/__test__/records')
  }
  /** Takes a snapshot of the records for `restoreRecords()`. It does not include sessions, passwords or files. */
  async saveRecords(): Promise<void> {
    await this.api.post('/__test__/records')
  }
  async restoreRecords(): Promise<void> {
    await this.api.put('/__test__/records')
  }
  /** Opens the chat server, or closes it and cuts all connections. */
  async setChatOpen(open: boolean): Promise<void> {
    await this.api.put('/__test__/chat', { data: { open } })
  }
  /** Stops the traffic on open chat connections without closing them, or delivers the delayed messages. */
  async setChatPaused(paused: boolean): Promise<void> {
    await this.api.put('/__test__/chat/connections', { data: { paused } })
  }
  /**
   * Starts a conversation between users whose apps have signed in to the chat. With `groupName` it is a group, which
   * the first user owns.
   */
  async startConversation(roles: DemoRole[], groupName?: string): Promise<void> {
    await this.api.post('/__test__/chat/conversations', { data: { mobileNos: roles.map(demoMobileNo), groupName } })
  }
  async requests(): Promise<LoggedRequest[]> {
    return (await (await this.api.get('/__test__/requests')).json()).data
  }
  async smsCode(mobileNo: string): Promise<string> {
    const reply = await (await this.api.get(`/__test__/sms/${mobileNo}`)).json()
    return reply.code
  }
}

interface Fixtures {
  /**
   * Connects the chat to the world of the test. Other requests send the name of the world in a header, but WebSockets
   * can only send it in a cookie.
   */
  chatCookie: undefined
  server: Server
  /** Signs in by password through the login page. */
  signIn: (role: DemoRole, password?: string) => Promise<void>
  /**
   * Signs in on another phone. `now` stops its clock, and the query of `url` can set its position or the code that it
   * scans.
   */
  signInOnNewPhone: (role: DemoRole, phone?: { now?: string; url?: string }) => Promise<Page>
}

export const test = base.extend<Fixtures>({
  extraHTTPHeaders: async ({}, use, info) => use({ 'x-world': `${info.testId}-${info.retry}` }),
  page: async ({ page }, use) => use(await preparePage(page)),
  server: async ({ request }, use) => use(new Server(request)),
  signIn: async ({ page }, use) => use((role, password) => signInOn(page, role, password)),
  signInOnNewPhone: async ({ browser, baseURL, extraHTTPHeaders }, use) => {
    const phones: BrowserContext[] = []
    await use(async (role, { now, url } = {}) => {
      const context = await browser.newContext()
      phones.push(context)
      // See `chatCookie`, which applies only to the test's first phone.
      const world = { name: 'x-world', value: extraHTTPHeaders?.['x-world'] ?? '', url: baseURL }
      await context.addCookies([world])
      const page = await preparePage(await context.newPage())
      if (now) await page.clock.setFixedTime(now)
      if (url) await openApp(page, url)
      await signInOn(page, role)
      return page
    })
    // Otherwise, their pages would slow down the following tests.
    await Promise.all(phones.map((phone) => phone.close()))
  },
  chatCookie: [
    async ({ context, baseURL, extraHTTPHeaders }, use) => {
      await context.addCookies([{ name: 'x-world', value: extraHTTPHeaders?.['x-world'] ?? '', url: baseURL }])
      await use(undefined)
    },
    { auto: true },
  ],
})

/** Prepares a new page for the test. */
async function preparePage(page: Page): Promise<Page> {
  await removeNewerApis(page)
  await page.clock.install({ time: E2E_START_TIME })
  // The handler makes all actions wait while the app ignores taps. Otherwise Playwright would scroll the page and
  // repeat the tap elsewhere.
  await page.addLocatorHandler(page.locator('.blocks-taps'), () => Promise.resolve())
  // Tests may open further tabs.
  await page.context().addInitScript(moveMouseBeforeClicks)
  return page
}

/**
 * Tests click faster than people. Simulates that they have moved the mouse since the last click, because the app ignores
 * accidental double clicks. Tests with a touchscreen tap like people.
 */
function moveMouseBeforeClicks(): void {
  const move = () => window.dispatchEvent(new PointerEvent('pointermove', { clientX: -99, clientY: -99 }))
  window.addEventListener('pointerdown', ({ pointerType }) => pointerType === 'mouse' && move(), true)
}

async function signInOn(page: Page, role: DemoRole, password = DEMO_PASSWORD): Promise<void> {
  if (page.url() === 'about:blank') await openApp(page)
  await page.getByLabel('手机号').fill(demoMobileNo(role))
  await page.getByLabel('密码', { exact: true }).fill(password)
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

/** Opens the app as a user who has already accepted the terms. */
export async function openApp(page: Page, url = '/'): Promise<void> {
  await page.addInitScript(
    () => localStorage.getItem('isAgreeLicence') ?? localStorage.setItem('isAgreeLicence', 'true'),
  )
  // The `load` event may wait for scripts that a test delays.
  await page.goto(url, { waitUntil: 'domcontentloaded' })
}

/** Applies the strictest Content-Security-Policy that a host may set. */
export async function enforceContentPolicy(page: Page): Promise<void> {
  // Only the tests need `blob:` for workers: see removeNewerApis().
  const policy = "default-src 'self'; img-src 'self' data: blob:; worker-src blob:"
  await page.route(
    ({ pathname }) => pathname === '/',
    async (route) => {
      const response = await route.fetch()
      await route.fulfill({ response, headers: { ...response.headers(), 'content-security-policy': policy } })
    },
  )
}

/** Fires the `online` event, so that the app retries failed requests. */
export async function simulateReconnect(page: Page): Promise<void> {
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
}

/** Puts the app in the background, or brings it back. */
export async function setPageHidden(page: Page, isHidden: boolean): Promise<void> {
  await page.evaluate((hidden) => {
    Object.defineProperty(document, 'hidden', { configurable: true, value: hidden })
    Object.defineProperty(document, 'visibilityState', { configurable: true, value: hidden ? 'hidden' : 'visible' })
    document.dispatchEvent(new Event('visibilitychange'))
  }, isHidden)
}

/** Lets the app retry: moves the page's clock forward by a minute at a time until `check` passes. */
export async function waitForRetry(page: Page, check: () => Promise<void>): Promise<void> {
  await expect(async () => {
    await page.clock.fastForward(61_000)
    await check()
  }).toPass()
}

/** Taps twice in quick succession. */
export async function tapTwice(button: Locator): Promise<void> {
  await button.click({ trial: true })
  await button.evaluate(doubleTap)
}

/**
 * Pulls the page down to refresh it. `startY` must be below fixed headers. Waits until an earlier refresh has finished
 * and dialogs have closed.
 */
export async function pullDown(page: Page, startY = 80): Promise<void> {
  for (const obstacle of await page.locator('.pull-text, .van-overlay').all())
    await obstacle.waitFor({ state: 'hidden' })
  // A dialog that is still closing may intercept the first pull.
  await expect(async () => {
    await page.mouse.up()
    await page.mouse.move(180, startY)
    await page.mouse.down()
    await page.mouse.move(180, startY + 180, { steps: 5 })
    await expect(page.locator('.pull-text').first()).toBeVisible({ timeout: 1000 })
  }).toPass()
  await page.mouse.up()
}

/** Counts the pictures that the app has stored for its next start. */
export async function countStoredPictures(page: Page): Promise<number> {
  return page.evaluate(countPictures)
}

async function countPictures(): Promise<number> {
  // Opening a missing database would create it without its tables.
  if (!(await indexedDB.databases()).length) return 0
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('savepoint')
    request.onerror = () => reject(request.error)
    request.onsuccess = () => {
      const { result: database } = request
      const count = database.transaction('texts').objectStore('texts').count()
      count.onsuccess = () => {
        database.close()
        resolve(count.result)
      }
    }
  })
}

export { expect }

/** Switches the app to another edition, by changing the setting in which the builds differ. */
export async function switchEdition(page: Page, edition: string): Promise<void> {
  await page.context().route('**/assets/index-*.js', async (route) => {
    const response = await route.fetch()
    const script = await response.text()
    await route.fulfill({ response, body: script.replace(/\{edition:.Test./, `{edition:"${edition}"`) })
  })
}
