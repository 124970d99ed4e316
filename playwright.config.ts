import { createServer } from 'node:net'
import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/prepare.mjs'

/** Any free port, so that no other server is taken for this one; the workers inherit it. */
const port = (process.env.JOURNEY_PORT ??= await freePort())

/** For single steps: what is not there is told long before the journey's own time is up. */
const patience = 30_000

/** Journeys run through the built client, served together with the local server. */
export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: '100%',
  retries: process.env.CI ? 1 : 0,
  reporter: 'list',
  // A loaded machine is slow, not wrong.
  timeout: 90_000,
  expect: { timeout: 15_000, toPass: { timeout: patience } },
  use: {
    actionTimeout: patience,
    navigationTimeout: patience,
    baseURL: `http://127.0.0.1:${port}`,
    viewport: { width: 375, height: 667 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    launchOptions: { executablePath: findChromium() },
    screenshot: 'only-on-failure',
  },
  webServer: {
    // Somebody may be looking at a release meanwhile, which Vite would take for this preview.
    command: `npx vite build --mode journey --outDir .cache/journey && npx vite preview --outDir .cache/journey --host 127.0.0.1 --port ${port} --strictPort --bypass-lock`,
    url: `http://127.0.0.1:${port}`,
    timeout: 120_000,
  },
})

function freePort(): Promise<string> {
  return new Promise((resolve) => {
    const server = createServer().listen(0, () => {
      const address = server.address()
      server.close(() => resolve(typeof address === 'object' ? String(address?.port) : ''))
    })
  })
}
