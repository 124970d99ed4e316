import { expect, it } from 'vitest'
import { isSameCode, newIdentifyCode } from './captcha'

it('creates codes of four characters, which match in upper and lower case', () => {
  const codes = Array.from({ length: 200 }, newIdentifyCode)
  for (const code of codes) expect(code).toMatch(/^[0-9A-IK-Zo]{4}$/)
  expect(new Set(codes).size).toBeGreaterThan(150)
  expect([isSameCode('oA1b', 'OA1B'), isSameCode('', 'OA1B'), isSameCode('0A1B', 'OA1B')]).toEqual([true, false, false])
})
