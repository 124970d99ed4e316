import { shallowRef, type Ref } from 'vue'
import { fetchSettings } from '@/store/tenantSettings'
import { Abandoned } from '@/store/requests/context'
import { singleFlight } from '@/util/values'
import { retryUntilLoaded } from './retryUntilLoaded'
import { withLoadingOverlay } from './withLoadingOverlay'

export interface ScreenSettings<Settings> {
  /** The plant's settings. Until they have loaded, this returns the defaults. */
  readonly current: Settings
  /** Loads the settings if necessary, for actions that must not use the defaults. Rejects if that fails. */
  load: () => Promise<Settings>
  /** Loads the settings if necessary, for actions that must always work. Returns the defaults if that fails. */
  loadOrUseDefaults: () => Promise<Settings>
}

/** Loads the plant's settings for a screen, with retries. `loaded` may be a cached value of the last visit. */
export function useSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
  loaded: Ref<Settings | undefined> = shallowRef(),
): ScreenSettings<Settings> {
  const loadSettings = singleFlight(async () => (loaded.value = await fetchSettings(groups, defaults)))
  void retryUntilLoaded(loadSettings)()
  function fallBackToDefaults(error: unknown): Settings {
    // The user has left the screen, so the action must not continue.
    if (error instanceof Abandoned) throw error
    return defaults
  }
  return {
    get current() {
      return loaded.value ?? defaults
    },
    load: async () => loaded.value ?? loadSettings(),
    async loadOrUseDefaults() {
      return loaded.value ?? withLoadingOverlay('正在处理', loadSettings).catch(fallBackToDefaults)
    },
  }
}
