import type { ShallowRef } from 'vue'
import { currentSession } from '@/store/session/session'
import { dayFromToday } from '@/util/dateUtil'
import { keepForSession, useKept, type Kept } from './keepForSession'
import { onNewDay } from './onNewDay'

/** Keeps figures that are named after a day, which also end with it. */
export function keepForDay<T>(): Kept<T> {
  return keepForSession(() => `${currentSession()} ${dayFromToday()}`)
}

/** As `useKept`. On a screen that stays open past midnight, yesterday's figures go. */
export function useKeptForDay<T>(kept: Kept<T>): ShallowRef<T | undefined> {
  const value = useKept(kept)
  onNewDay(() => (value.value = kept.get()))
  return value
}
