import { createServer } from 'node:net'
import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/prepare.mjs'

/** A free port, so that the tests never reach another server. The test processes inherit it from the environment. */
const port = (process.env.E2E_PORT ??= await findFreePort())

/** Timeout of a single action. It is shorter than the timeout of the test, so that the report names the action. */
const ACTION_TIMEOUT_MS = 30_000

/** The end-to-end tests run against the built app, which is served together with the local server. */
export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: '100%',
  retries: process.env.CI ? 1 : 0,
  reporter: 'list',
  // Tests are slow on a busy machine.
  timeout: 90_000,
  expect: { timeout: 15_000, toPass: { timeout: ACTION_TIMEOUT_MS } },
  use: {
    actionTimeout: ACTION_TIMEOUT_MS,
    navigationTimeout: ACTION_TIMEOUT_MS,
    baseURL: `http://127.0.0.1:${port}`,
    viewport: { width: 375, height: 667 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    launchOptions: { executablePath: findChromium() },
    screenshot: 'only-on-failure',
  },
  webServer: {
    // `--bypass-lock`, because Vite refuses to start while another preview of this project is running.
    command: `npx vite build --mode e2e --outDir .cache/e2e && npx vite preview --outDir .cache/e2e --host 127.0.0.1 --port ${port} --strictPort --bypass-lock`,
    url: `http://127.0.0.1:${port}`,
    timeout: 120_000,
  },
})

function findFreePort(): Promise<string> {
  return new Promise((resolve) => {
    const server = createServer().listen(0, () => {
      const address = server.address()
      server.close(() => resolve(typeof address === 'object' ? String(address?.port) : ''))
    })
  })
}
