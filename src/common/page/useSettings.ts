import { shallowRef, type Ref } from 'vue'
import { fetchSettings } from '@/store/tenantSettings'
import { Abandoned } from '@/store/requests/context'
import { singleFlight } from '@/util/values'
import { retryUntilLoaded } from './retryUntilLoaded'
import { withLoadingOverlay } from './withLoadingOverlay'

export interface ScreenSettings<Settings> {
  /** What the plant has set; the defaults until that is known. */
  readonly now: Settings
  /** For what must not go by the defaults: rejects if nobody answers, or the service refuses. */
  known: () => Promise<Settings>
  /** For a tap that must work in any case: asks if necessary, and otherwise makes do with the defaults. */
  ask: () => Promise<Settings>
}

/** What the plant has set for a screen. A lost answer is asked for again. `made` may be kept from the last visit. */
export function useSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
  made: Ref<Settings | undefined> = shallowRef(),
): ScreenSettings<Settings> {
  const load = singleFlight(async () => (made.value = await fetchSettings(groups, defaults)))
  void retryUntilLoaded(load)()
  function fallBackToDefaults(error: unknown): Settings {
    // Whoever has left wants nothing any more.
    if (error instanceof Abandoned) throw error
    return defaults
  }
  return {
    get now() {
      return made.value ?? defaults
    },
    known: async () => made.value ?? load(),
    async ask() {
      return made.value ?? withLoadingOverlay('正在处理', load).catch(fallBackToDefaults)
    },
  }
}
