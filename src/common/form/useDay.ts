import { ref } from 'vue'
import { useTimedRefresh } from '@/common/page/useTimedRefresh'
import { dayFromToday } from '@/util/dateUtil'

const MINUTE = 60_000

/** Today's date, or one some days before or after, for screens that may stay open past midnight. */
export function useDay(): typeof dayFromToday {
  const today = ref(dayFromToday())
  useTimedRefresh(async () => void (today.value = dayFromToday()), MINUTE)
  // Reading `today` makes computed dates follow it.
  return (days) => (today.value, dayFromToday(days))
}
