import { describe, expect, it } from 'vitest'
import { checkDigest, checkUpdateSource, type UpdateRules } from './updateChecks'

const anyHost: UpdateRules = { hosts: [], plainHttp: false }
const ownHosts: UpdateRules = { hosts: ['Updates.example.com', 'files.example.com:8443'], plainHttp: false }
const testing: UpdateRules = { ...ownHosts, plainHttp: true }
const developing: UpdateRules = { ...ownHosts, ownOrigin: 'http://localhost:5173' }

describe('the address of an update', () => {
  it.each([
    ['https://anywhere.example.org/kro.apk', anyHost, true],
    ['http://anywhere.example.org/kro.apk', anyHost, false],
    ['ftp://anywhere.example.org/kro.apk', { ...anyHost, plainHttp: true }, false],
    ['file:///sdcard/kro.apk', { ...anyHost, plainHttp: true }, false],
    ['/kro.apk', anyHost, false],
    ['', anyHost, false],
    ['https://updates.example.com/kro.apk', ownHosts, true],
    ['https://files.example.com:8443/kro.apk', ownHosts, true],
    ['https://files.example.com/kro.apk', ownHosts, false],
    ['https://updates.example.com.evil.example/kro.apk', ownHosts, false],
    ['https://updates.example.com@evil.example/kro.apk', ownHosts, false],
    ['http://updates.example.com/kro.apk', testing, true],
    ['http://evil.example/kro.apk', testing, false],
    ['http://localhost:5173/kro.apk', developing, true],
    ['http://localhost:5174/kro.apk', developing, false],
  ])('is accepted only if the rules allow it: %s', (address, rules, isAccepted) => {
    expect(checkUpdateSource(address, rules)).toBe(isAccepted)
  })
})

it('checks the digest of a package', async () => {
  const digest = 'BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD'
  expect(await checkDigest(new Blob(['abc']), digest)).toBe(true)
  expect(await checkDigest(new Blob(['abd']), digest)).toBe(false)
})
