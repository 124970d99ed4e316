import type { Platform } from '../types'

type Groups = Omit<Platform, 'device' | 'start' | 'nativeHttpAdapter'>

/** The name of a method of the phone, such as "push.setAlias". */
export type Ability = { [Group in keyof Groups]: `${Group}.${keyof Groups[Group] & string}` }[keyof Groups]

export interface CallRecorder {
  /** All calls of the app to the phone, in order. */
  calls: { ability: Ability; given: unknown[] }[]
  /** Makes all calls of a method fail until it is reset. */
  fail(ability: Ability): void
  mend(ability: Ability): void
}

/** Records every call to the phone, and makes methods fail on demand. */
export function recordCalls(groups: Groups): Groups & CallRecorder {
  const calls: CallRecorder['calls'] = []
  const broken = new Set<Ability>()

  function recordGroup([groupName, group]: [string, object]): [string, object] {
    const methods = Object.entries(group).map(([methodName, run]: [string, (...given: unknown[]) => unknown]) => [
      methodName,
      async (...given: unknown[]) => {
        const ability = `${groupName}.${methodName}` as Ability
        calls.push({ ability, given })
        if (broken.has(ability)) throw new Error(`${ability} failed`)
        return run(...given)
      },
    ])
    return [groupName, Object.fromEntries(methods)]
  }

  return {
    ...(Object.fromEntries(Object.entries(groups).map(recordGroup)) as Groups),
    calls,
    fail: (ability) => void broken.add(ability),
    mend: (ability) => void broken.delete(ability),
  }
}
