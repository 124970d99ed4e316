import { shallowReactive } from 'vue'
import { askSettings } from '@/store/tenantSettings'
import { onNewDay } from './onNewDay'

/**
 * The tenant's settings for a screen, which starts with the defaults. A lost answer is asked for again, so that they do
 * not stand for the plant's own as long as the screen is open.
 */
export function useSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
): Readonly<Settings> {
  const settings = shallowReactive({ ...defaults })
  void onNewDay(async () => Object.assign(settings, await askSettings(groups, defaults)))()
  return settings
}
