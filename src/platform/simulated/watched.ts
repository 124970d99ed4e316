import type { Platform } from '../types'

type Groups = Omit<Platform, 'device' | 'start' | 'askByShell'>

/** Such as "push.setAlias". */
export type Ability = { [Group in keyof Groups]: `${Group}.${keyof Groups[Group] & string}` }[keyof Groups]

export interface Watch {
  /** What the client has asked of the phone, in order. */
  calls: { ability: Ability; given: unknown[] }[]
  /** Makes an ability fail, always or the given number of times. */
  fail(ability: Ability, options?: { error?: unknown; times?: number }): void
  mend(ability: Ability): void
}

/** Records every call of an ability, and makes it fail on demand. */
export function watched(groups: Groups): Groups & Watch {
  const calls: Watch['calls'] = []
  const faults = new Map<Ability, { error: unknown; times: number }>()

  function enter(ability: Ability, given: unknown[]): void {
    calls.push({ ability, given })
    const fault = faults.get(ability)
    if (!fault || fault.times === 0) return
    fault.times -= 1
    throw fault.error
  }

  function watch([name, group]: [string, object]): [string, object] {
    const methods = Object.entries(group).map(([method, act]: [string, (...given: unknown[]) => unknown]) => [
      method,
      async (...given: unknown[]) => {
        enter(`${name}.${method}` as Ability, given)
        return act(...given)
      },
    ])
    return [name, Object.fromEntries(methods)]
  }

  return {
    ...(Object.fromEntries(Object.entries(groups).map(watch)) as Groups),
    calls,
    fail: (ability, { error = new Error(`${ability} failed`), times = Infinity } = {}) =>
      void faults.set(ability, { error, times }),
    mend: (ability) => void faults.delete(ability),
  }
}
