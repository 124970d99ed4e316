import { gatewayBases } from '../src/config/gatewayBases.ts'

/** The names of the settings that contain the addresses of each server family. */
const families = {
  production: familySettings('PRODUCTION'),
  mid: familySettings('MID'),
  test: { ...familySettings('TEST'), analysis: 'VITE_TEST_ANALYSIS_GATEWAY', warehouse: 'VITE_TEST_WAREHOUSE_GATEWAY' },
  dev: familySettings('DEV'),
}

/** The settings of the chat servers. Other editions have no chat. */
const chatSettings: Record<string, string[]> = { Test: ['VITE_CHAT_ADDRESS'], Dev: ['VITE_CHAT_DEV_ADDRESS'] }

/** Returns the names of the settings that contain the addresses of an edition's servers. */
export function serverSettingsOf(edition: string): string[] {
  return [...gatewaySettingsOf(edition), ...(chatSettings[edition] ?? [])]
}

/**
 * Returns an error message if phone apps with these settings could not reach their servers. Phone apps can't use
 * relative addresses, because their own origin answers every request with the start page. They can only use HTTPS.
 */
export function findServerProblem(env: Record<string, string | undefined>): string | undefined {
  const edition = env.VITE_EDITION || 'tavTest'
  const missing = serverSettingsOf(edition).filter((name) => !env[name])
  if (missing.length)
    return `Phone apps need the addresses of their servers. For the edition ${edition}, set ${missing.join(', ')}.`
  const insecure = gatewaySettingsOf(edition).filter((name) => !env[name]?.startsWith('https://'))
  if (insecure.length)
    return `Phone apps use only encrypted connections: ${insecure.join(', ')} must begin with https://.`
  return undefined
}

/** Passes the names of the settings to `gatewayBases` instead of addresses, to find out which ones an edition uses. */
function gatewaySettingsOf(edition: string): string[] {
  const bases = Object.values(gatewayBases(edition, families))
  return [...new Set(bases.map((base) => base.split('/')[0] ?? ''))]
}

function familySettings(family: string) {
  return { main: `VITE_${family}_MAIN`, pqe: `VITE_${family}_PQE`, gateway: `VITE_${family}_GATEWAY` }
}
