import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type Rolldown } from 'vite'
import { afterAll, expect, it } from 'vitest'
import { editionSettings } from './editionSettings.ts'

const settingNames = [...readFileSync('.env.example', 'utf8').matchAll(/^(VITE_\w+)=$/gm)].map(([, name = '']) => name)
const folder = mkdtempSync(join(tmpdir(), 'edition-'))
afterAll(() => rmSync(folder, { recursive: true }))

/**
 * Builds the configuration files with a different value for each setting. Returns the settings whose values are in the
 * scripts.
 */
async function findBuiltSettings(edition: string, target: string): Promise<string[]> {
  const values = settingNames.map((name) => `${name}=${name === 'VITE_EDITION' ? edition : `<${name}>`}`)
  if (target === 'phones') values.push('VITE_RELEASE=2022.05.20-14.32.12')
  if (target === 'browser tests') values.push('VITE_SIMULATED_PHONE=true')
  writeFileSync(join(folder, '.env'), values.join('\n'))
  const input = ['settings', 'developerServices', 'textRecognition'].map((file) => `src/config/${file}.ts`)
  const built = (await build({
    configFile: false,
    logLevel: 'silent',
    envDir: folder,
    plugins: [editionSettings()],
    build: { write: false, rolldownOptions: { input, preserveEntrySignatures: 'strict' } },
  })) as Rolldown.RolldownOutput
  const scripts = built.output.map((file) => (file.type === 'chunk' ? file.code : '')).join()
  return settingNames.filter((name) => scripts.includes(`<${name}>`))
}

/** The settings that this test checks: addresses of servers, keys and other secrets. */
const SERVERS_AND_KEYS = /MAIN|PQE|GATEWAY|CHAT|DEBUG_ACCOUNT|MERCHANT_KEY|_SECRET|MAP_KEY/
const rwb = ['PRODUCTION_MAIN', 'PRODUCTION_PQE', 'PRODUCTION_GATEWAY', 'WEB_MAP_KEY']
const tav = ['PRODUCTION_GATEWAY', 'MID_MAIN', 'MID_PQE', 'MID_GATEWAY', 'WEB_MAP_KEY']
const developerKeys = ['DEBUG_ACCOUNT', 'WEB_MAP_KEY', 'CHAT_KEY']
const testServers = ['TEST_MAIN', 'TEST_PQE', 'TEST_GATEWAY', 'TEST_ANALYSIS_GATEWAY', 'TEST_WAREHOUSE_GATEWAY']
const test = [...testServers, ...developerKeys, 'CHAT_ADDRESS']
const dev = ['DEV_MAIN', 'DEV_PQE', 'DEV_GATEWAY', ...developerKeys, 'CHAT_DEV_ADDRESS']
const appKeys = ['PAYMENT_MERCHANT_KEY', 'FACE_MATCH_SECRET', 'TEXT_RECOGNITION_SECRET']

it.each([
  ['rwb', 'the web', rwb],
  ['tav', 'the web', tav],
  ['tav', 'phones', [...tav, 'TEXT_RECOGNITION_SECRET']],
  ['Test', 'the web', test],
  ['Test', 'browser tests', [...test, ...appKeys]],
  ['Dev', 'phones', [...dev, ...appKeys]],
])(
  'the scripts of edition %s for %s contain only the servers and keys that they use',
  async (edition, target, expected) => {
    const builtSettings = (await findBuiltSettings(edition, target)).filter((name) => SERVERS_AND_KEYS.test(name))
    expect(builtSettings.sort()).toEqual(expected.map((name) => `VITE_${name}`).sort())
  },
)
