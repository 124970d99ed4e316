import { shallowRef, type Ref } from 'vue'
import { fetchSettings } from '@/store/tenantSettings'
import { Abandoned } from '@/store/requests/context'
import { singleFlight } from '@/util/values'
import { retryUntilLoaded } from './retryUntilLoaded'
import { withLoadingOverlay } from './withLoadingOverlay'

export interface ScreenSettings<Settings> {
  /** The plant's settings, or the defaults until these have loaded. */
  readonly now: Settings
  /** For actions that must not use the defaults. Rejects if the settings can't be loaded. */
  known: () => Promise<Settings>
  /** For actions that must always work. Loads the settings if necessary, and uses the defaults if that fails. */
  loadOrUseDefaults: () => Promise<Settings>
}

/** Loads the plant's settings for a screen, with retries. `made` may be cached from the last visit. */
export function useSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
  made: Ref<Settings | undefined> = shallowRef(),
): ScreenSettings<Settings> {
  const load = singleFlight(async () => (made.value = await fetchSettings(groups, defaults)))
  void retryUntilLoaded(load)()
  function fallBackToDefaults(error: unknown): Settings {
    // The user has left the screen, so the action must not continue.
    if (error instanceof Abandoned) throw error
    return defaults
  }
  return {
    get now() {
      return made.value ?? defaults
    },
    known: async () => made.value ?? load(),
    async loadOrUseDefaults() {
      return made.value ?? withLoadingOverlay('正在处理', load).catch(fallBackToDefaults)
    },
  }
}
