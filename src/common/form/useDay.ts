import { ref } from 'vue'
import { onNewDay } from '../page/onNewDay'
import { dayFromToday } from '@/util/dateUtil'

/** Today's date, or one some days before or after, for screens that may stay open past midnight. */
export function useDay(): typeof dayFromToday {
  const today = ref(dayFromToday())
  onNewDay(() => (today.value = dayFromToday()))
  // Reading `today` makes computed dates follow it.
  return (days) => (today.value, dayFromToday(days))
}
