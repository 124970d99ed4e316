import type { Platform } from '../types'

type Groups = Omit<Platform, 'device' | 'start' | 'nativeHttpAdapter'>

/** The name of a method of the phone, such as "push.setAlias". */
export type PhoneMethod = { [Group in keyof Groups]: `${Group}.${keyof Groups[Group] & string}` }[keyof Groups]

export interface CallRecorder {
  /** All calls of the app to the phone, in order. */
  calls: { method: PhoneMethod; args: unknown[] }[]
  /** Makes all calls of a method fail until `stopFailing` is called. */
  fail(method: PhoneMethod): void
  stopFailing(method: PhoneMethod): void
}

/** Records every call to the phone, and makes methods fail on demand. */
export function recordCalls(groups: Groups): Groups & CallRecorder {
  const calls: CallRecorder['calls'] = []
  const broken = new Set<PhoneMethod>()

  function recordGroup([groupName, group]: [string, object]): [string, object] {
    const methods = Object.entries(group).map(([methodName, run]: [string, (...args: unknown[]) => unknown]) => [
      methodName,
      async (...args: unknown[]) => {
        const method = `${groupName}.${methodName}` as PhoneMethod
        calls.push({ method, args })
        if (broken.has(method)) throw new Error(`${method} failed`)
        return run(...args)
      },
    ])
    return [groupName, Object.fromEntries(methods)]
  }

  return {
    ...(Object.fromEntries(Object.entries(groups).map(recordGroup)) as Groups),
    calls,
    fail: (method) => void broken.add(method),
    stopFailing: (method) => void broken.delete(method),
  }
}
