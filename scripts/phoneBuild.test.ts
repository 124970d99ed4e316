import { createHash, createVerify, generateKeyPairSync } from 'node:crypto'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { strFromU8, unzipSync } from 'fflate'
import { afterAll, expect, it } from 'vitest'
import { createUpdateManifest, formatRelease, readPrivateKey, readPublicKey, zipWebBundle } from './hotUpdate.ts'
import { findServerProblem } from './serverSettings.ts'

const folder = mkdtempSync(join(tmpdir(), 'screens-'))
afterAll(() => rmSync(folder, { recursive: true }))

const readJson = (file: string) => JSON.parse(readFileSync(file, 'utf8'))

/** Creates a key pair and writes the private key to a file. */
function createKeys(name: string, modulusLength = 2048) {
  const { privateKey, publicKey } = generateKeyPairSync('rsa', {
    modulusLength,
    privateKeyEncoding: { format: 'pem', type: 'pkcs8' },
    publicKeyEncoding: { format: 'pem', type: 'spki' },
  })
  const file = join(folder, name)
  writeFileSync(file, privateKey)
  return { file, publicKey }
}

/** Verifies a signature as the native apps do: they remove the key's markers and expect only base64 between them. */
function isAcceptedByApps(content: Buffer, signature: string, publicKey: string): boolean {
  const base64 = publicKey.replace('-----BEGIN PUBLIC KEY-----', '').replace('-----END PUBLIC KEY-----', '')
  expect(base64).toMatch(/^[A-Za-z0-9+/]+=*$/)
  const key = { key: Buffer.from(base64, 'base64'), format: 'der', type: 'spki' } as const
  return createVerify('RSA-SHA256').update(content).verify(key, signature, 'base64')
}

it('packs and signs a web bundle that the native apps can unpack and verify', () => {
  const bundle = join(folder, 'dist')
  mkdirSync(join(bundle, 'imgs', '图'), { recursive: true })
  writeFileSync(join(bundle, 'index.html'), '<title>Mixora</title>')
  writeFileSync(join(bundle, 'imgs', '图', 'a b.svg'), '<svg/>')
  const { file, publicKey } = createKeys('own.pem')

  const archive = zipWebBundle(bundle)
  const entries = unzipSync(archive)
  expect(Object.keys(entries).sort()).toEqual(['imgs/图/a b.svg', 'index.html'])
  expect(strFromU8(entries['index.html'] ?? new Uint8Array())).toBe('<title>Mixora</title>')

  const info = {
    appId: 'app',
    source: 'https://update.example.com',
    release: '2022.05.20-14.32.12',
    version: '0.1.17',
  }
  const manifest = createUpdateManifest(archive, { ...info, privateKey: readPrivateKey(file, publicKey) })
  expect(manifest.checksum).toBe(createHash('sha256').update(archive).digest('hex'))
  const appKey = readPublicKey(publicKey.replaceAll('\n', '\r\n'))
  expect(isAcceptedByApps(archive, manifest.signature ?? '', appKey)).toBe(true)
  expect(isAcceptedByApps(Buffer.from('others'), manifest.signature ?? '', appKey)).toBe(false)
  expect(JSON.stringify(createUpdateManifest(archive, info))).not.toContain('signature')
})

it('rejects keys that apps could not use', () => {
  const keys = createKeys('own.pem')
  const otherKeys = createKeys('other.pem')
  const longKeys = createKeys('long.pem', 3072)
  expect(() => readPrivateKey(keys.file, otherKeys.publicKey)).toThrow('does not belong')
  expect(() => readPrivateKey(longKeys.file, undefined)).toThrow('2048 bits')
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
  const declaredApis = (file: string) => readFileSync(file, 'utf8').match(/NSPrivacyAccessedAPICategory\w+/g) ?? []
  const libraries = readdirSync(folder).filter((name) => /^(jcore|jpush)-ios/.test(name))
  expect(libraries).toHaveLength(2)
  const accessedApis = libraries.flatMap((name) => declaredApis(`${folder}/${name}/ios-arm64/PrivacyInfo.xcprivacy`))
  expect(declaredApis('ios/App/App/PrivacyInfo.xcprivacy')).toEqual(expect.arrayContaining(accessedApis))
})

it('the iOS app includes every plugin except the one for payments', () => {
  const { dependencies } = readJson('package.json')
  const iosPlugins = Object.keys(dependencies).filter(
    (name) => readJson(`node_modules/${name}/package.json`).capacitor?.ios,
  )
  const { includePlugins } = readJson('capacitor.config.json').ios
  expect([...includePlugins, '@capgo/capacitor-wechat'].sort()).toEqual(iosPlugins.sort())
})

it('names a release by its UTC time, whatever the local time zone is', () => {
  expect(formatRelease(new Date('2022-05-20T22:32:12+08:00'))).toBe('2022.05.20-14.32.12')
})

const midServers = { VITE_MID_MAIN: 'https://a', VITE_MID_PQE: 'https://b', VITE_MID_GATEWAY: 'https://c' }

it.each([
  ['no servers', {}, 'VITE_TEST_MAIN, VITE_TEST_PQE, VITE_TEST_GATEWAY, VITE_TEST_ANALYSIS_GATEWAY'],
  ['servers of another edition', { ...midServers, VITE_EDITION: 'rwb' }, 'set VITE_PRODUCTION_MAIN'],
  [
    'all servers except that of the boss analyses',
    { ...midServers, VITE_EDITION: 'tav' },
    'set VITE_PRODUCTION_GATEWAY.',
  ],
  [
    'a server without HTTPS',
    { ...midServers, VITE_EDITION: 'tav', VITE_PRODUCTION_GATEWAY: 'http://d' },
    'must begin with https://',
  ],
  ['all servers', { ...midServers, VITE_EDITION: 'tav', VITE_PRODUCTION_GATEWAY: 'https://d' }, undefined],
])('checks for missing or insecure servers with %s configured', (_, env, expected) => {
  const problem = findServerProblem(env)
  if (expected) expect(problem).toContain(expected)
  else expect(problem).toBeUndefined()
})
