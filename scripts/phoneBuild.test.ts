import { createHash, createVerify, generateKeyPairSync } from 'node:crypto'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { strFromU8, unzipSync } from 'fflate'
import { afterAll, expect, it } from 'vitest'
import { findServerProblem } from './appServers.ts'
import { createUpdateManifest, zipWebBundle, readPrivateKey, readPublicKey, formatRelease } from './screenBundle.ts'

const folder = mkdtempSync(join(tmpdir(), 'screens-'))
afterAll(() => rmSync(folder, { recursive: true }))

const readJson = (file: string) => JSON.parse(readFileSync(file, 'utf8'))

function writeKeys(name: string, modulusLength = 2048) {
  const { privateKey, publicKey } = generateKeyPairSync('rsa', {
    modulusLength,
    privateKeyEncoding: { format: 'pem', type: 'pkcs8' },
    publicKeyEncoding: { format: 'pem', type: 'spki' },
  })
  const file = join(folder, name)
  writeFileSync(file, privateKey)
  return { file, publicKey }
}

/** Verifies a signature as the native apps do: they strip the markers, and the rest must be the base64 key. */
function shellAccepts(content: Buffer, signature: string, publicKey: string): boolean {
  const base64 = publicKey.replace('-----BEGIN PUBLIC KEY-----', '').replace('-----END PUBLIC KEY-----', '')
  expect(base64).toMatch(/^[A-Za-z0-9+/]+=*$/)
  const key = { key: Buffer.from(base64, 'base64'), format: 'der', type: 'spki' } as const
  return createVerify('RSA-SHA256').update(content).verify(key, signature, 'base64')
}

it('packs and signs a web bundle that the native apps can unpack and verify', () => {
  const screens = join(folder, 'dist')
  mkdirSync(join(screens, 'imgs', '图'), { recursive: true })
  writeFileSync(join(screens, 'index.html'), '<title>Mixora</title>')
  writeFileSync(join(screens, 'imgs', '图', 'a b.svg'), '<svg/>')
  const { file, publicKey } = writeKeys('own.pem')

  const archive = zipWebBundle(screens)
  const entries = unzipSync(archive)
  expect(Object.keys(entries).sort()).toEqual(['imgs/图/a b.svg', 'index.html'])
  expect(strFromU8(entries['index.html'] ?? new Uint8Array())).toBe('<title>Mixora</title>')

  const origin = {
    name: 'app',
    source: 'https://update.example.com',
    release: '2022.05.20-14.32.12',
    version: '0.1.17',
  }
  const offer = createUpdateManifest(archive, { ...origin, privateKey: readPrivateKey(file, publicKey) })
  expect(offer.checksum).toBe(createHash('sha256').update(archive).digest('hex'))
  const known = readPublicKey(publicKey.replaceAll('\n', '\r\n'))
  expect(shellAccepts(archive, offer.signature ?? '', known)).toBe(true)
  expect(shellAccepts(Buffer.from('others'), offer.signature ?? '', known)).toBe(false)
  expect(JSON.stringify(createUpdateManifest(archive, origin))).not.toContain('signature')
})

it('rejects keys that apps could not use', () => {
  const own = writeKeys('own.pem')
  const other = writeKeys('other.pem')
  const long = writeKeys('long.pem', 3072)
  expect(() => readPrivateKey(own.file, other.publicKey)).toThrow('does not belong')
  expect(() => readPrivateKey(long.file, undefined)).toThrow('2048 bits')
  expect(() => readPublicKey('secret')).toThrow('2048 bits')
})

it.each([
  ['payment', 'com.tencent.mm.opensdk:', '@capgo/capacitor-wechat'],
  ['push', 'cn.jiguang.sdk:jpush:', 'capacitor-plugin-jpush'],
])('the Android app uses the same version of the %s SDK as its plugin', (_, sdk, plugin) => {
  const versionIn = (file: string) => readFileSync(file, 'utf8').split(sdk)[1]?.split(/['"]/)[0] ?? file
  expect(versionIn('android/app/build.gradle')).toBe(versionIn(`node_modules/${plugin}/android/build.gradle`))
})

it('the privacy manifest declares every API that the libraries of the push service access', () => {
  const folder = 'node_modules/capacitor-plugin-jpush/ios/Sources/JPushPlugin/JPushCoreLib'
  const uses = (file: string) => readFileSync(file, 'utf8').match(/NSPrivacyAccessedAPICategory\w+/g) ?? []
  const libraries = readdirSync(folder).filter((name) => /^(jcore|jpush)-ios/.test(name))
  expect(libraries).toHaveLength(2)
  const read = libraries.flatMap((name) => uses(`${folder}/${name}/ios-arm64/PrivacyInfo.xcprivacy`))
  expect(uses('ios/App/App/PrivacyInfo.xcprivacy')).toEqual(expect.arrayContaining(read))
})

it('the iOS app includes every plugin except the one for payments', () => {
  const { dependencies } = readJson('package.json')
  const forIPhones = Object.keys(dependencies).filter(
    (name) => readJson(`node_modules/${name}/package.json`).capacitor?.ios,
  )
  const { includePlugins } = readJson('capacitor.config.json').ios
  expect([...includePlugins, '@capgo/capacitor-wechat'].sort()).toEqual(forIPhones.sort())
})

it('names a release by its UTC time, whatever the local time zone is', () => {
  expect(formatRelease(new Date('2022-05-20T22:32:12+08:00'))).toBe('2022.05.20-14.32.12')
})

const mid = { VITE_MID_MAIN: 'https://a', VITE_MID_PQE: 'https://b', VITE_MID_GATEWAY: 'https://c' }

it.each([
  ['nothing', {}, 'VITE_TEST_MAIN, VITE_TEST_PQE, VITE_TEST_GATEWAY, VITE_TEST_ANALYSIS_GATEWAY'],
  ['another family', { ...mid, VITE_EDITION: 'rwb' }, 'set VITE_PRODUCTION_MAIN'],
  ['all but the boss analyses', { ...mid, VITE_EDITION: 'tav' }, 'set VITE_PRODUCTION_GATEWAY.'],
  ['a plain server', { ...mid, VITE_EDITION: 'tav', VITE_PRODUCTION_GATEWAY: 'http://d' }, 'must begin with https://'],
  ['all servers', { ...mid, VITE_EDITION: 'tav', VITE_PRODUCTION_GATEWAY: 'https://d' }, undefined],
])('finds missing or insecure servers with %s configured', (_, env, told) => {
  const fault = findServerProblem(env)
  if (told) expect(fault).toContain(told)
  else expect(fault).toBeUndefined()
})
