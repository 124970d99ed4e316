import { LocalStore } from '@/util/localStore'

interface PartHistory {
  /** Kept for the phones that have it stored. */
  visible: boolean
  data: string[]
}

/** The parts of buildings that were ordered for from this phone. */
export function getPartHistory(): string[] {
  return LocalStore.readJson('partHistory', isHistory)?.data ?? []
}

export function savePartHistory(parts: readonly string[]): void {
  LocalStore.set('partHistory', JSON.stringify({ visible: false, data: parts }))
}

function isHistory(value: unknown): value is PartHistory {
  const { data } = (value ?? {}) as Partial<PartHistory>
  return Array.isArray(data) && data.every((part) => typeof part === 'string')
}
