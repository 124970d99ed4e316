import { currentSession } from '@/store/session'
import { dayFromToday } from '@/util/dateUtil'
import { keepForSession, type Kept } from './keepForSession'

/** The same for figures that are named after a day, which also end with it. */
export function keepForDay<T>(): Kept<T> {
  return keepForSession(() => `${currentSession()} ${dayFromToday()}`)
}
