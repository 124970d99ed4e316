import { fetchSettings } from '@/store/tenantSettings'
import { oneAtATime } from '@/util/values'
import { keepForSession, useKept } from './keepForSession'
import { untilAnswered } from './untilAnswered'

export interface ScreenSettings<Settings> {
  /** What the plant has set; the defaults until that is known. */
  readonly now: Settings
  readonly isKnown: boolean
  /** For a decision, which must not go by the defaults: rejects if nobody answers. */
  ask: () => Promise<Settings>
}

/** What the plant has set for a screen. A lost answer is asked for again. `last` keeps it from one visit to the next. */
export function useSettings<Settings extends Record<string, unknown>>(
  groups: string[],
  defaults: Settings,
  last = keepForSession<Settings>(),
): ScreenSettings<Settings> {
  const made = useKept(last)
  const load = oneAtATime(async () => (made.value = await fetchSettings(groups, defaults)))
  void untilAnswered(load)()
  return {
    get now() {
      return made.value ?? defaults
    },
    get isKnown() {
      return made.value !== undefined
    },
    ask: async () => made.value ?? load(),
  }
}
