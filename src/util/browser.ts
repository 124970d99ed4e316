import { DebugLog } from './debugLog'

/** The browser's name as developer notices show it. */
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

/** Also recognises tablets and rare phones that `isPC` takes for a PC. */
export function isMobile(): boolean {
  return new RegExp(MOBILE_WORDS.join('|'), 'i').test(navigator.userAgent)
}

export function isiPad(): boolean {
  return agentHas('iPad')
}

/** Whether screens are laid out for a desk, as the styles do at this width. */
export function isWideWindow(): boolean {
  return matchMedia('(min-width: 1025px)').matches
}

/** Also true on narrow windows at a desk, but not on tablets, however wide. */
export function hasMouse(): boolean {
  return matchMedia('(pointer: fine)').matches
}

function agentHas(word: string): boolean {
  return navigator.userAgent.includes(word)
}

/** For screens that need an upright phone; devices that cannot lock their orientation keep turning. */
export async function lockPortrait(): Promise<void> {
  const orientation = globalThis.screen?.orientation as { lock?: (to: string) => Promise<void> } | undefined
  await orientation?.lock?.('portrait-primary').catch(DebugLog.log)
}

/** The full web address of what a server has named, perhaps without its own host; undefined if that is no web address. */
export function webAddress(named: string, server: string): string | undefined {
  try {
    const { href, protocol } = new URL(named, new URL(server, location.href))
    return protocol === 'https:' || protocol === 'http:' ? href : undefined
  } catch {
    return undefined
  }
}
