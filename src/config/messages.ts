import { SharedConstants } from './constants'

export interface CatalogueEntry {
  code: string
  color: 'error' | 'info'
  type: 'error' | 'info'
  text: { cn: string; en: string }
  /** False hides the snackbar instead of showing the text. */
  visible: boolean
}

export type MessageRow = [key: string, cn: string, overrides?: Partial<Pick<CatalogueEntry, 'color' | 'visible'>>]

const catalogue: Record<string, CatalogueEntry> = {}

/**
 * Error messages for users, by the request's prefix and the server's message. On the login page, it contains only the
 * connection errors in this file. `serverMessages` is added with the rest of the app.
 */
export const MessageCatalogue: Readonly<typeof catalogue> = catalogue

/**
 * Adds messages to the catalogue. Their order matters: a message without an exact match uses the first entry whose key
 * it contains.
 */
export function addMessages(rows: readonly MessageRow[]): void {
  Object.assign(catalogue, Object.fromEntries(rows.map(toEntry)))
}

addMessages([
  ['Error: Network Error', '网络异常,请检查网络'],
  ['Error: Request failed with status code 502', '服务器访问异常'],
  // `tips.ts` replaces the number with the seconds after which the request has timed out.
  ['Error: timeout of ms exceeded', `连接服务器超时(${SharedConstants.timeout / 1000}s)`],
  ['Error: 404 Not Found', '网页未找到'],
  ['Error: Request failed with status code 404', '请求不存在'],
])

function toEntry([key, cn, { color = 'error', visible = true } = {}]: MessageRow): [string, CatalogueEntry] {
  const en = key.replace(/^[a-z]\w*:/, '') || 'server error'
  return [key, { code: '', color, type: color, text: { cn, en }, visible }]
}
