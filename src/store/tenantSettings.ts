import { useParamStore } from './modules/param'

/**
 * Returns the tenant's settings from these groups, with defaults for those that the tenant has not set or the user may
 * not read. Rejects if the settings cannot be loaded.
 */
export async function fetchSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
): Promise<Settings> {
  const query = { filter: { code: groups, key: Object.keys(defaults) } }
  const { data } = await useParamStore().fetchConfig({ data: query })
  const configured = data.map(({ key, value }) => [key, convertSetting(defaults[key], value) ?? defaults[key]])
  return { ...defaults, ...Object.fromEntries(configured) }
}

/**
 * Converts a setting to the type of its default, because tenants write 1, "1" and true for the same. Returns undefined
 * if that is impossible.
 */
function convertSetting(defaultValue: unknown, value: unknown): unknown {
  if (typeof defaultValue === 'boolean') return ![false, 0, undefined, '', '0', 'false'].includes(value as string)
  if (typeof defaultValue === 'number') return value === '' || Number.isNaN(Number(value)) ? undefined : Number(value)
  if (Array.isArray(defaultValue) !== Array.isArray(value)) return undefined
  return typeof defaultValue === typeof value ? value : undefined
}
