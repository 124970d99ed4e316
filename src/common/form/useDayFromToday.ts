import { ref } from 'vue'
import { onNewDay } from '../page/onNewDay'
import { dayFromToday } from '@/util/dateUtil'

/** Returns `dayFromToday` for use in computed values and templates, which are then updated after midnight. */
export function useDayFromToday(): typeof dayFromToday {
  const today = ref(dayFromToday())
  onNewDay(() => (today.value = dayFromToday()))
  // Reading `today` makes computed values depend on it.
  return (days) => (today.value, dayFromToday(days))
}
