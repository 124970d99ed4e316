import type { Platform } from '../types'

type Groups = Omit<Platform, 'device' | 'start' | 'nativeHttpAdapter'>

/** Such as "push.setAlias". */
export type Ability = { [Group in keyof Groups]: `${Group}.${keyof Groups[Group] & string}` }[keyof Groups]

export interface CallRecorder {
  /** What the client has asked of the phone, in order. */
  calls: { ability: Ability; given: unknown[] }[]
  /** Makes an ability fail until it is mended. */
  fail(ability: Ability): void
  mend(ability: Ability): void
}

/** Records every call of an ability, and makes it fail on demand. */
export function recordCalls(groups: Groups): Groups & CallRecorder {
  const calls: CallRecorder['calls'] = []
  const broken = new Set<Ability>()

  function watch([name, group]: [string, object]): [string, object] {
    const methods = Object.entries(group).map(([method, act]: [string, (...given: unknown[]) => unknown]) => [
      method,
      async (...given: unknown[]) => {
        const ability = `${name}.${method}` as Ability
        calls.push({ ability, given })
        if (broken.has(ability)) throw new Error(`${ability} failed`)
        return act(...given)
      },
    ])
    return [name, Object.fromEntries(methods)]
  }

  return {
    ...(Object.fromEntries(Object.entries(groups).map(watch)) as Groups),
    calls,
    fail: (ability) => void broken.add(ability),
    mend: (ability) => void broken.delete(ability),
  }
}
