import type { Ref } from 'vue'
import { currentSession } from '@/store/session/session'
import { dayFromToday } from '@/util/dateUtil'
import { onNewDay } from './onNewDay'
import { useCachedRef } from './useCachedRef'

/** Like `useCachedRef`, but for data that belongs to a day. The value expires at midnight. */
export function useDailyCachedRef<T>(name: string): Ref<T | undefined> {
  const getCached = () => useCachedRef<T>(name, () => `${currentSession()} ${dayFromToday()}`)
  const value = getCached()
  onNewDay(() => (value.value = getCached().value))
  return value
}
