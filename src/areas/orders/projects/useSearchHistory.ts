import { computed, ref } from 'vue'
import { LocalStore } from '@/util/localStore'

const MAX_SEARCHES = 10

/** Remembers the searches made on this device, newest first. */
export function useSearchHistory() {
  const stored = ref(LocalStore.readJson('historysearched', isTexts) ?? [])
  let wasUsed = false

  function save(texts: string[]): void {
    stored.value = texts
    LocalStore.set('historysearched', JSON.stringify(texts))
  }

  return {
    history: computed(() => [...stored.value].reverse()),
    /** Call this when the user repeats an earlier search. The screen then stops recording searches. */
    use: () => void (wasUsed = true),
    record(text: string): void {
      if (wasUsed) return
      const kept = stored.value.length < MAX_SEARCHES ? stored.value : stored.value.slice(1)
      save(kept.includes(text) ? kept : [...kept, text])
    },
    forget: (text: string) => save(stored.value.filter((other) => other !== text)),
    clear: () => save([]),
  }
}

function isTexts(value: unknown): value is string[] {
  return Array.isArray(value) && value.every((text) => typeof text === 'string')
}
