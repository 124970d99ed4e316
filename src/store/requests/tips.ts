import { MessageCatalogue, type CatalogueEntry } from '@/config/messages'
import { LocalStore } from '@/util/localStore'
import { AppBus, type AppVm } from '../appBus'
import { useAppStore } from '../modules/app'
import type { RequestError } from './requestError'

/** A message that does not come from a failed request. */
export interface LocalTip {
  type: 'localError' | 'warning' | 'success' | 'info'
  prefix: string
  text: string
}

export type TipInfo = RequestError | LocalTip

interface SnackText {
  color: string
  text: string
  visible: boolean
}

const LOST_CONNECTION = 'Error: Network Error'
const TIMEOUT = /^Error: timeout of (\d+)ms exceeded$/
/** Errors whose message does not depend on the request. */
const GENERIC_ERRORS = [
  LOST_CONNECTION,
  'Error: Request failed with status code 502',
  'Error: Request failed with status code 404',
]

/**
 * Returns the message for a connection error or the status 404, with the actual seconds for a timeout. Returns
 * undefined for other errors.
 */
export function findConnectionMessage(tip: TipInfo): CatalogueEntry | undefined {
  // A gateway sends 502, 503 and 504 when it got no response from the service.
  const key = String(tip).replace(/50[34]$/, '502')
  const milliseconds = TIMEOUT.exec(key)?.[1]
  const entry = MessageCatalogue[milliseconds ? 'Error: timeout of ms exceeded' : key]
  if (!entry || !milliseconds) return GENERIC_ERRORS.includes(key) ? entry : undefined
  return { ...entry, text: { ...entry.text, cn: entry.text.cn.replace(/\d+/, String(Number(milliseconds) / 1000)) } }
}

/**
 * Shows an error or a tip in the snackbar, if possible with a text from the message catalogue. If the connection is
 * lost during startup, also opens the network error screen. Later, users stay on their screen and can retry there.
 */
export function showTips(component: unknown, tip: TipInfo): void {
  showTipInPlace(component, tip)
  if (tip.type === 'error' && String(tip) === LOST_CONNECTION && isStarting())
    AppBus.vm.openRoute('networkerror', { err: tip }, { replace: true })
}

/** Does the same as `showTips`, but never opens another screen. */
export function showTipInPlace(component: unknown, tip: TipInfo): void {
  // The login page reads this message: it tells whether the account is locked and needs an unlock code.
  if (!findConnectionMessage(tip) && 'response' in tip && tip.response)
    LocalStore.set('isUnlockCode', tip.serverMessage)
  const snack = formatTip(tip)
  if (snack) (isTipTarget(component) ? component : useAppStore()).setSnackBar({ value: snack })
}

/** Whether the app is still starting, so that no screen is open on which the user could retry. */
function isStarting(): boolean {
  const route = AppBus.vm.currentRoute()
  return route === 'root' || route === 'networkerror'
}

/** Returns the snackbar's text for a tip; undefined for "order sequence not found", which is not shown. */
export function formatTip(tip: TipInfo): SnackText | undefined {
  const connectionMessage = findConnectionMessage(tip)
  if (connectionMessage) return toSnackText(connectionMessage)
  if (tip.type !== 'error') return toSnackText(MessageCatalogue[tip.prefix + tip.text] ?? unknownError())
  if (!tip.response) return toSnackText(unknownError())

  const { status, statusText, data } = tip.response
  // If a pqe service refuses a request, its response has status 200 and a message that is meant for the user.
  if (status === 200) return errorText(tip.message)
  const message = tip.serverMessage
  // HTTP/2 has no status text.
  const forbidden = status === 403 && ['Forbidden', ''].includes(statusText)
  if (forbidden && data === '') return errorText('没有权限')

  const found = findMessage(tip.prefix + message)
  // An entry such as "消息错误：" introduces the server's message, and makes no sense without one.
  const isUnfinished = !message && found?.entry.text.cn.endsWith('：')
  if (found && !isUnfinished)
    return found.remainder === 'order sequence not found' ? undefined : toSnackText(found.entry, found.remainder)
  if (forbidden) return errorText('没有权限')
  if (!message)
    return errorText(status === 400 ? '服务器访问异常！未知错误类型！' : MessageCatalogue['unknown error']?.text.cn)
  return errorText(message)
}

/** Returns the entry with this key, or else the first one whose key occurs in the text, with the text after the key. */
function findMessage(text: string): { entry: CatalogueEntry; remainder: string } | undefined {
  const exact = MessageCatalogue[text]
  if (exact) return { entry: exact, remainder: '' }
  for (const [key, entry] of Object.entries(MessageCatalogue)) {
    if (text.includes(key)) return { entry, remainder: text.split(key)[1] ?? '' }
  }
  return undefined
}

function unknownError(): CatalogueEntry | undefined {
  return MessageCatalogue['unknown error']
}

function toSnackText(entry: CatalogueEntry | undefined, remainder = ''): SnackText | undefined {
  return entry && { color: entry.color, text: entry.text.cn + remainder, visible: entry.visible }
}

function errorText(text = ''): SnackText {
  return { color: 'error', text, visible: true }
}

function isTipTarget(value: unknown): value is Pick<AppVm, 'setSnackBar'> {
  return typeof value === 'object' && value !== null && 'setSnackBar' in value
}
