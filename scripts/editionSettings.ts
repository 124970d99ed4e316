import type { Plugin } from 'vite'
import { editions, isEdition, isForCustomers } from '../src/config/editionTable.ts'

/** Settings with secrets that anybody could read in the built client. */
const TRIALS = /^VITE_(PAYMENT|FACE_MATCH)/

/** Refuses unknown editions, and keeps the developers' trials out of those for customers. */
export function editionSettings(): Plugin {
  return {
    name: 'mixora-edition-settings',
    configResolved({ env }) {
      const edition: string = env.VITE_EDITION || 'tavTest'
      if (!isEdition(edition)) {
        throw new Error(`VITE_EDITION=${edition} is none of the editions: ${Object.keys(editions).join(', ')}`)
      }
      if (!isForCustomers(edition)) return
      for (const name of Object.keys(env).filter((key) => TRIALS.test(key))) env[name] = ''
    },
  }
}
