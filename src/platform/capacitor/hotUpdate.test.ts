import { expect, it } from 'vitest'
import { isNewerUpdate } from './hotUpdate'

const mine = {
  source: 'own',
  version: '0.1.17.638',
  running: '2026.05.20-10.00.00',
  failed: ['2026.06.01-00.00.00'],
  app: '0.1.17',
}

it.each([
  ['newer screens', 'own', '2026.05.21-08.00.00', true],
  ['the same ones', 'own', '2026.05.20-10.00.00', false],
  ['older ones than the package brought', 'own', '2026.05.19-23.00.00', false],
  ['older ones of another plant', 'plant', '2026.05.19-23.00.00', true],
  ['some that did not start here', 'plant', '2026.06.01-00.00.00', false],
  ['newer screens for this app', 'own', '2026.05.21-08.00.00', true, '0.1.17'],
  ['newer screens for a newer app', 'own', '2026.05.21-08.00.00', false, '0.1.18'],
  ['a later mend of an older version', 'own', '2026.05.21-08.00.00', false, '0.1.16'],
  ['an older version of another plant', 'plant', '2026.05.21-08.00.00', true, '0.1.16'],
])('decides whether to install %s', (_, content_url, release, loads, needs_app?: string) => {
  expect(isNewerUpdate({ content_url, release, needs_app }, mine)).toBe(loads)
})
