import { Settings } from '@/config/settings'

/** The console log; its switch is also the client's debug mode. */
export const DebugLog = {
  switch: Settings.debugLog as boolean,
  isDebugMode: (): boolean => DebugLog.switch,
  log(message: unknown): void {
    // eslint-disable-next-line no-console
    if (DebugLog.switch) console.log(printable(message))
  },
}

const NAME_OR_ID = /^(id|sid|tid|name|state|status|type)$|[a-z](Id|ID|OID|Name)$/
const SECRET_IN_TEXT = /((?:token|password|pwd|vcode|unlockcode|secret|key)["']?\s*[=:]\s*["']?)[^\s"'&,;}]+/gi
const BEARER = /Bearer\s+[^\s"',]+/gi

/** Others may read the console: it shows only names and ids of records, and of failures only what failed and why. */
export function printable(message: unknown): unknown {
  if (typeof message === 'string') return withoutSecrets(message)
  if (typeof message !== 'object' || message === null) return typeof message === 'function' ? '[function]' : message
  if (message instanceof Error) return withoutSecrets(failureText(message))
  if (Array.isArray(message)) return message.map(printable)
  if ('$el' in message) return '[component]'
  const named = Object.entries(message).filter(([key, value]) => NAME_OR_ID.test(key) && typeof value !== 'object')
  return Object.fromEntries(named.map(([key, value]) => [key, printable(value)]))
}

function failureText(error: Error & { prefix?: unknown; response?: { status?: unknown } }): string {
  const action = typeof error.prefix === 'string' ? error.prefix : `${error.name}:`
  return [action, error.response?.status, error.message].filter(Boolean).join(' ')
}

function withoutSecrets(text: string): string {
  return text.replace(BEARER, 'Bearer ***').replace(SECRET_IN_TEXT, '$1***')
}
