import { afterEach, expect, test, vi } from 'vitest'
import { BrowserType, isPC, toWebUrl } from './browser'

afterEach(() => vi.unstubAllGlobals())

const WEBKIT = 'AppleWebKit/605.1.15 (KHTML, like Gecko)'

test.each([
  ['Chrome', true, `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${WEBKIT} Chrome/120.0.0.0 Safari/537.36`],
  ['Chrome', false, `Mozilla/5.0 (Linux; Android 10; K) ${WEBKIT} Chrome/120.0.0.0 Mobile Safari/537.36`],
  [
    'Safari',
    false,
    `Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) ${WEBKIT} Version/17.0 Mobile Safari/604.1`,
  ],
  ['Unkown', false, `Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) ${WEBKIT} Mobile/15E148`],
])('detects %s, desktop: %s', (browser, desktop, userAgent) => {
  vi.stubGlobal('navigator', { userAgent })
  vi.stubGlobal('chrome', {})
  expect([BrowserType(), isPC()]).toEqual([browser, desktop])
})

test.each([
  ['/print/1.pdf?token=a', 'https://pqe.test/print/1.pdf?token=a'],
  ['https://files.test/1.pdf', 'https://files.test/1.pdf'],
  ['javascript:alert(1)', undefined],
  ['http://', undefined],
])('resolves the address %s from a server to %s', (address, expected) => {
  expect(toWebUrl(address, 'https://pqe.test/gateway/progress')).toBe(expected)
})
