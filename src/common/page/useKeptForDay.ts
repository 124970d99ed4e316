import type { Ref } from 'vue'
import { currentSession } from '@/store/session/session'
import { dayFromToday } from '@/util/dateUtil'
import { onNewDay } from './onNewDay'
import { useKept } from './useKept'

/** As `useKept`, for figures that are named after a day, which also end with it. */
export function useKeptForDay<T>(name: string): Ref<T | undefined> {
  const find = () => useKept<T>(name, () => `${currentSession()} ${dayFromToday()}`)
  const value = find()
  onNewDay(() => (value.value = find().value))
  return value
}
