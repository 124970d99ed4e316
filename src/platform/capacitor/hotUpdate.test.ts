import { expect, it } from 'vitest'
import { shouldInstall } from './hotUpdate'

const installed = {
  source: 'own',
  screensVersion: '0.1.17.638',
  runningRelease: '2026.05.20-10.00.00',
  failedReleases: ['2026.06.01-00.00.00'],
  appVersion: '0.1.17',
}

it.each([
  ['newer screens from the same source', 'own', '2026.05.21-08.00.00', true],
  ['the current screens', 'own', '2026.05.20-10.00.00', false],
  ['older screens from the same source', 'own', '2026.05.19-23.00.00', false],
  ['older screens from another source', 'plant', '2026.05.19-23.00.00', true],
  ['screens that failed on this phone', 'plant', '2026.06.01-00.00.00', false],
  ['newer screens for this app version', 'own', '2026.05.21-08.00.00', true, '0.1.17'],
  ['newer screens for a newer app version', 'own', '2026.05.21-08.00.00', false, '0.1.18'],
  ['screens for an older app version, even if they were built later', 'own', '2026.05.21-08.00.00', false, '0.1.16'],
  ['screens for an older app version from another source', 'plant', '2026.05.21-08.00.00', true, '0.1.16'],
])('decides whether to install %s', (_, content_url, release, isInstalled, needs_app?: string) => {
  expect(shouldInstall({ content_url, release, needs_app }, installed)).toBe(isInstalled)
})
