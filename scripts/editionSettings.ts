import type { Plugin } from 'vite'
import { editions, isEdition, isForCustomers, type EditionName } from '../src/config/editionTable.ts'
import { serverSettingsOf } from './serverSettings.ts'

const SERVER_SETTING = /^VITE_((PRODUCTION|MID|TEST|DEV)_|CHAT_(DEV_)?ADDRESS)/

const testEditions = Object.keys(editions).filter((edition) => !isForCustomers(edition))

/**
 * The editions that use a setting, by the first part of its name. Settings that are not in this table are for all
 * editions, unless they belong to a server (`SERVER_SETTING`).
 */
const editionsByPrefix: Readonly<Record<string, readonly string[]>> = {
  VITE_CHAT_KEY: ['Dev', 'Test'],
  VITE_DEBUG_ACCOUNT: ['Dev', 'Test', 'tavTest'],
  VITE_FACE_MATCH: testEditions,
  VITE_IOS_STORE_PAGE_CONSTRUCTION: ['Test', 'tavTest'],
  VITE_PAYMENT: testEditions,
}

/** Services that refuse requests from web pages, so that only apps can use them. */
const APP_SERVICES = /^VITE_(TEXT_RECOGNITION|FACE_MATCH|PAYMENT_MERCHANT)/

/** Rejects unknown editions, and removes settings that the build doesn't use, because anyone can read the scripts. */
export function editionSettings(): Plugin {
  return {
    name: 'mixora-edition-settings',
    configResolved({ env, command }) {
      const edition: string = env.VITE_EDITION || 'tavTest'
      if (!isEdition(edition)) {
        throw new Error(`VITE_EDITION=${edition} is not an edition. Use one of: ${Object.keys(editions).join(', ')}`)
      }
      // `VITE_RELEASE` is set only in builds for phones. The development server and the browser tests simulate a phone.
      const isForPhones = env.VITE_RELEASE || env.VITE_SIMULATED_PHONE === 'true' || command === 'serve'
      for (const name of Object.keys(env)) {
        if (!isUsed(name, edition) || (APP_SERVICES.test(name) && !isForPhones)) env[name] = ''
      }
    },
  }
}

function isUsed(setting: string, edition: EditionName): boolean {
  if (SERVER_SETTING.test(setting)) return serverSettingsOf(edition).includes(setting)
  return Object.entries(editionsByPrefix).every(
    ([prefix, usedBy]) => !setting.startsWith(prefix) || usedBy.includes(edition),
  )
}
