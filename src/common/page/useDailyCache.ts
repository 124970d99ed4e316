import type { Ref } from 'vue'
import { currentSession } from '@/store/session/session'
import { dayFromToday } from '@/util/dateUtil'
import { onNewDay } from './onNewDay'
import { useSessionCache } from './useSessionCache'

/** Like `useSessionCache`, but for data that belongs to a day. The value is cleared at midnight. */
export function useDailyCache<T>(name: string): Ref<T | undefined> {
  const find = () => useSessionCache<T>(name, () => `${currentSession()} ${dayFromToday()}`)
  const value = find()
  onNewDay(() => (value.value = find().value))
  return value
}
