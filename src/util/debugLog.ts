import { Settings } from '@/config/settings'

/**
 * The console log. Its switch also turns on debug mode, which adds some features, such as the chat button. The developer
 * mode in `devMode.ts` is something else.
 */
export const DebugLog = {
  switch: Settings.debugLog as boolean,
  isDebugMode: (): boolean => DebugLog.switch,
  log(message: unknown): void {
    // eslint-disable-next-line no-console
    if (DebugLog.switch) console.log(toLogText(message))
  },
}

const SECRET_IN_TEXT = /((?:token|password|pwd|vcode|unlockcode|secret|key)["']?\s*[=:]\s*["']?)[^\s"'&,;}]+/gi
const BEARER = /Bearer\s+[^\s"',]+/gi

/**
 * Returns a text that is safe to log, because other people may read the console. Records are left out, and errors are
 * reduced to their status and message.
 */
export function toLogText(message: unknown): string {
  if (message instanceof Error) return maskSecrets(describeError(message))
  return typeof message === 'object' ? '[record]' : maskSecrets(String(message))
}

function describeError(error: Error & { prefix?: unknown; response?: { status?: unknown } }): string {
  const action = typeof error.prefix === 'string' ? error.prefix : `${error.name}:`
  return [action, error.response?.status, error.message].filter(Boolean).join(' ')
}

function maskSecrets(text: string): string {
  return text.replace(BEARER, 'Bearer ***').replace(SECRET_IN_TEXT, '$1***')
}
