import { ref } from 'vue'
import { useTimedRefresh } from '@/common/page/useTimedRefresh'
import { dayFromToday } from '@/util/dateUtil'

const MINUTE = 60_000

/** Today's date, or that of a day before or after, for a screen that stays open when midnight passes. */
export function useDay(): typeof dayFromToday {
  const today = ref(dayFromToday())
  useTimedRefresh(async () => void (today.value = dayFromToday()), MINUTE)
  // Reading `today` has a computed day follow it.
  return (days) => (today.value, dayFromToday(days))
}
