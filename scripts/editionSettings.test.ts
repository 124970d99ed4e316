import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type Rolldown } from 'vite'
import { afterAll, expect, it } from 'vitest'
import { editionSettings } from './editionSettings.ts'

const names = [...readFileSync('.env.example', 'utf8').matchAll(/^(VITE_\w+)=$/gm)].map(([, name = '']) => name)
const folder = mkdtempSync(join(tmpdir(), 'edition-'))
afterAll(() => rmSync(folder, { recursive: true }))

/** Builds the app with a different value for each setting, and returns the settings whose value is in the scripts. */
async function settingsIn(edition: string): Promise<string[]> {
  const values = names.map((name) => `${name}=${name === 'VITE_EDITION' ? edition : `<${name}>`}`)
  writeFileSync(join(folder, '.env'), values.join('\n'))
  const input = ['settings', 'trials', 'textRecognition'].map((file) => `src/config/${file}.ts`)
  const built = (await build({
    configFile: false,
    logLevel: 'silent',
    envDir: folder,
    plugins: [editionSettings()],
    build: { write: false, rolldownOptions: { input, preserveEntrySignatures: 'strict' } },
  })) as Rolldown.RolldownOutput
  const scripts = built.output.map((file) => (file.type === 'chunk' ? file.code : '')).join()
  return names.filter((name) => scripts.includes(`<${name}>`))
}

const watched = /MAIN|PQE|GATEWAY|CHAT|DEBUG_ACCOUNT|MERCHANT_KEY|MATCH_SECRET|MAP_KEY/
const trials = ['DEBUG_ACCOUNT', 'WEB_MAP_KEY', 'CHAT_KEY', 'PAYMENT_MERCHANT_KEY', 'FACE_MATCH_SECRET']
const test = ['TEST_MAIN', 'TEST_PQE', 'TEST_GATEWAY', 'TEST_ANALYSIS_GATEWAY', 'TEST_WAREHOUSE_GATEWAY']

it.each([
  ['rwb', ['PRODUCTION_MAIN', 'PRODUCTION_PQE', 'PRODUCTION_GATEWAY', 'WEB_MAP_KEY']],
  ['tav', ['PRODUCTION_GATEWAY', 'MID_MAIN', 'MID_PQE', 'MID_GATEWAY', 'WEB_MAP_KEY']],
  ['Test', [...test, ...trials, 'CHAT_ADDRESS']],
  ['Dev', ['DEV_MAIN', 'DEV_PQE', 'DEV_GATEWAY', ...trials, 'CHAT_DEV_ADDRESS']],
])('the scripts of edition %s contain only its own servers and keys', async (edition, own) => {
  const found = (await settingsIn(edition)).filter((name) => watched.test(name))
  expect(found.sort()).toEqual(own.map((name) => `VITE_${name}`).sort())
})
