import { useParamStore } from './modules/param'

/**
 * What the tenant has set, by key, out of the named groups of settings. The reader's default stands where the
 * tenant has set nothing of its kind, and without an answer.
 */
export function fetchSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
): Promise<Settings> {
  return askSettings(groups, defaults).catch(() => defaults)
}

/** The same for a reader who goes on only with an answer. */
export async function askSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
): Promise<Settings> {
  const query = { filter: { code: groups, key: Object.keys(defaults) } }
  const { data } = await useParamStore().fetchConfig({ data: query })
  const made = data.filter(({ key, value }) => kindOf(value) === kindOf(defaults[key]))
  return { ...defaults, ...Object.fromEntries(made.map(({ key, value }) => [key, value])) }
}

function kindOf(value: unknown): string {
  return Array.isArray(value) ? 'list' : typeof value
}
