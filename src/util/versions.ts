import { DebugLog } from './debugLog'

/** Returns whether version `a` is newer than `b`. Compares at most four segments, and only those that both have. */
export function compare(a: string | undefined, b: string | undefined): boolean {
  if (!a || !b) {
    DebugLog.log('版本号不能为空')
    return false
  }
  const others = b.split('.')
  const segments = a.split('.').slice(0, Math.min(others.length, 4))
  const differences = segments.map((segment, index) => parseInt(segment, 10) - parseInt(others[index] ?? '', 10))
  return (differences.find((difference) => difference !== 0) ?? 0) > 0
}
