import { computed, type WritableComputedRef } from 'vue'
import { useDailyCachedRef } from '@/common/page/useDailyCachedRef'

/**
 * Returns the selected tab, initially the first one. It is still selected when the user comes back to the page on the
 * same day.
 */
export function useSelectedTab<Tab extends { title: string }>(
  name: string,
  tabs: readonly [Tab, ...Tab[]],
): WritableComputedRef<Tab> {
  const title = useDailyCachedRef<string>(name)
  return computed({
    get: () => tabs.find((tab) => tab.title === title.value) ?? tabs[0],
    set: (tab) => (title.value = tab.title),
  })
}
