import { expect, it } from 'vitest'
import { isNews } from './screens'

const mine = { source: 'own', running: '2026.05.20-10.00.00', failed: ['2026.06.01-00.00.00'] }

it.each([
  ['newer screens', 'own', '2026.05.21-08.00.00', true],
  ['the same ones', 'own', '2026.05.20-10.00.00', false],
  ['older ones than the package brought', 'own', '2026.05.19-23.00.00', false],
  ['older ones of another plant', 'plant', '2026.05.19-23.00.00', true],
  ['some that did not start here', 'plant', '2026.06.01-00.00.00', false],
])('of a source with %s', (_, content_url, release, loads) => {
  expect(isNews({ content_url, release }, mine)).toBe(loads)
})
