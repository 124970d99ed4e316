import { expect, it } from 'vitest'
import { compare } from './versions'

it.each([
  ['0.1.18', '0.1.9', true],
  ['0.1.9', '0.1.10', false],
  ['1.0', '1.0.1', false],
  ['0.1.17.700', '0.1.17.638', true],
  ['0.1.17.5.9', '0.1.17.5.1', false],
  ['0.x.1', '0.1.0', false],
  ['', '0.1.9', false],
])('version %s is newer than %s: %s', (a, b, newer) => expect(compare(a, b)).toBe(newer))
