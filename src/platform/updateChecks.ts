import { EditionFlags } from '@/config/editions'
import { Settings } from '@/config/settings'

export interface UpdateRules {
  /** If empty, any host is allowed. */
  hosts: readonly string[]
  plainHttp: boolean
  /** The origin of the page. In development, updates may come from there. */
  ownOrigin?: string
}

/** Returns whether a package or new screens may be installed from this address. */
export function checkUpdateSource(address: string, rules: UpdateRules = rulesOfThisBuild()): boolean {
  const { protocol, host, origin } = parseUrl(address) ?? {}
  if (!host) return false
  if (origin === rules.ownOrigin) return true
  const isSafe = protocol === 'https:' || (protocol === 'http:' && rules.plainHttp)
  return isSafe && (!rules.hosts.length || rules.hosts.some((allowed) => allowed.toLowerCase() === host))
}

/** Returns whether the content has this SHA-256 digest, given in hexadecimal digits. */
export async function checkDigest(content: Blob, digest: string): Promise<boolean> {
  const bytes = new Uint8Array(await crypto.subtle.digest('SHA-256', await content.arrayBuffer()))
  const actualDigest = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  return actualDigest === digest.trim().toLowerCase()
}

function rulesOfThisBuild(): UpdateRules {
  const inDevelopment = import.meta.env.DEV || import.meta.env.VITE_SIMULATED_PHONE === 'true'
  return {
    hosts: Settings.updateHosts,
    plainHttp: EditionFlags.isDev || EditionFlags.isTest,
    ownOrigin: inDevelopment ? location.origin : undefined,
  }
}

function parseUrl(address: string): URL | undefined {
  try {
    return new URL(address)
  } catch {
    return undefined
  }
}
