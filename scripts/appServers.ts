import { gatewayBases } from '../src/config/gatewayBases.ts'

const families = {
  production: namesOf('PRODUCTION'),
  mid: namesOf('MID'),
  test: { ...namesOf('TEST'), analysis: 'VITE_TEST_ANALYSIS_GATEWAY', warehouse: 'VITE_TEST_WAREHOUSE_GATEWAY' },
  dev: namesOf('DEV'),
}

/** Only these editions have a chat. */
const chats: Record<string, string[]> = { Test: ['VITE_CHAT_ADDRESS'], Dev: ['VITE_CHAT_DEV_ADDRESS'] }

/** Returns the names of the settings that contain the addresses of an edition's servers. */
export function serversOf(edition: string): string[] {
  return [...gatewaysOf(edition), ...(chats[edition] ?? [])]
}

/**
 * Returns why an app with these settings couldn't reach its servers, or undefined if it could. An app can't use
 * relative addresses, because its own origin answers every request with the start page, and it can only use HTTPS.
 */
export function findServerProblem(env: Record<string, string | undefined>): string | undefined {
  const edition = env.VITE_EDITION || 'tavTest'
  const missing = serversOf(edition).filter((name) => !env[name])
  if (missing.length) return `An app of the edition ${edition} needs to know its servers: set ${missing.join(', ')}.`
  const plain = gatewaysOf(edition).filter((name) => !env[name]?.startsWith('https://'))
  if (plain.length) return `An app asks encrypted servers only: ${plain.join(', ')} must begin with https://.`
  return undefined
}

function gatewaysOf(edition: string): string[] {
  const bases = Object.values(gatewayBases(edition, families))
  return [...new Set(bases.map((base) => base.split('/')[0] ?? ''))]
}

function namesOf(family: string) {
  return { main: `VITE_${family}_MAIN`, pqe: `VITE_${family}_PQE`, gateway: `VITE_${family}_GATEWAY` }
}
