import { DebugLog } from './debugLog'

export function BrowserType(): 'IE' | 'Firefox' | 'Opera' | 'Chrome' | 'Safari' | 'Unkown' {
  if ('ActiveXObject' in window && agentHas('MSIE')) return 'IE'
  if (agentHas('Firefox')) return 'Firefox'
  if ('opera' in window) return 'Opera'
  if (agentHas('Chrome') && 'chrome' in window) return 'Chrome'
  if (agentHas('Safari') && agentHas('Version')) return 'Safari'
  return 'Unkown'
}

export function isPC(): boolean {
  return !['Android', 'iPhone', 'SymbianOS', 'Windows Phone', 'iPad', 'iPod'].some(agentHas)
}

const MOBILE_WORDS = [
  'phone',
  'pad',
  'pod',
  'ios',
  'Android',
  'Mobile',
  'BlackBerry',
  'MQQBrowser',
  'JUC',
  'Fennec',
  'wOSBrowser',
  'BrowserNG',
  'WebOS',
  'Symbian',
]

/** Also recognizes tablets and rare phones that `isPC` takes for a PC. */
export function isMobile(): boolean {
  return new RegExp(MOBILE_WORDS.join('|'), 'i').test(navigator.userAgent)
}

export function isiPad(): boolean {
  return agentHas('iPad')
}

/** Returns whether screens use the desktop layout. The styles use the same width. */
export function isWideWindow(): boolean {
  return matchMedia('(min-width: 1025px)').matches
}

/** Returns true on desktops even if the window is narrow, and false on tablets even if it's wide. */
export function hasMouse(): boolean {
  return matchMedia('(pointer: fine)').matches
}

function agentHas(word: string): boolean {
  return navigator.userAgent.includes(word)
}

/** Locks the orientation for screens that need portrait mode. Some devices don't support this and keep rotating. */
export async function lockPortrait(): Promise<void> {
  const orientation = globalThis.screen?.orientation as { lock?: (to: string) => Promise<void> } | undefined
  await orientation?.lock?.('portrait-primary').catch(DebugLog.log)
}

/**
 * Returns the full URL for an address from a server, which may be relative to that server. Returns undefined if it
 * isn't an HTTP or HTTPS address.
 */
export function toWebUrl(address: string, server: string): string | undefined {
  try {
    const { href, protocol } = new URL(address, new URL(server, location.href))
    return protocol === 'https:' || protocol === 'http:' ? href : undefined
  } catch {
    return undefined
  }
}
