import { shallowReactive } from 'vue'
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

/** The same for a screen, which shows itself by the defaults until the answer is there. */
export function useSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
): Readonly<Settings> {
  const settings = shallowReactive({ ...defaults })
  void fetchSettings(groups, defaults).then((made) => Object.assign(settings, made))
  return settings
}

/** The same for a reader who goes on only with an answer. */
export async function askSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
): Promise<Settings> {
  const query = { filter: { code: groups, key: Object.keys(defaults) } }
  const { data } = await useParamStore().fetchConfig({ data: query })
  const made = data.map(({ key, value }) => [key, asKindOf(defaults[key], value) ?? defaults[key]])
  return { ...defaults, ...Object.fromEntries(made) }
}

/** A setting as its reader wants it: tenants write 1, "1" and true for the same thing. Nothing when it does not fit. */
function asKindOf(standard: unknown, value: unknown): unknown {
  if (typeof standard === 'boolean') return ![false, 0, undefined, '', '0', 'false'].includes(value as string)
  if (typeof standard === 'number') return value === '' || Number.isNaN(Number(value)) ? undefined : Number(value)
  if (Array.isArray(standard) !== Array.isArray(value)) return undefined
  return typeof standard === typeof value ? value : undefined
}
