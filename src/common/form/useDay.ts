import { ref } from 'vue'
import { onNewDay } from '../page/onNewDay'
import { dayFromToday } from '@/util/dateUtil'

/**
 * Returns a function for the date some days from today. The dates are updated on screens that stay open past midnight.
 */
export function useDay(): typeof dayFromToday {
  const today = ref(dayFromToday())
  onNewDay(() => (today.value = dayFromToday()))
  // Reading `today` makes computed dates follow it.
  return (days) => (today.value, dayFromToday(days))
}
