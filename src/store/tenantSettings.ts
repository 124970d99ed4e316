import { useParamStore } from './modules/param'

/**
 * The tenant's settings by key, from the named groups. The reader's defaults stand in for those that the tenant has not
 * made, but not for an answer that is lost or refused.
 */
export async function fetchSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
): Promise<Settings> {
  const query = { filter: { code: groups, key: Object.keys(defaults) } }
  const { data } = await useParamStore().fetchConfig({ data: query })
  const made = data.map(({ key, value }) => [key, convertSetting(defaults[key], value) ?? defaults[key]])
  return { ...defaults, ...Object.fromEntries(made) }
}

/**
 * Converts a setting to the type of its default: tenants write 1, "1" and true for the same. Undefined if it does not
 * fit.
 */
function convertSetting(standard: unknown, value: unknown): unknown {
  if (typeof standard === 'boolean') return ![false, 0, undefined, '', '0', 'false'].includes(value as string)
  if (typeof standard === 'number') return value === '' || Number.isNaN(Number(value)) ? undefined : Number(value)
  if (Array.isArray(standard) !== Array.isArray(value)) return undefined
  return typeof standard === typeof value ? value : undefined
}
