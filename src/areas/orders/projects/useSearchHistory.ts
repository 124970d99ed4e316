import { computed, ref } from 'vue'
import { LocalStore } from '@/util/localStore'

const MAX_SEARCHES = 10

/** Remembers the searches made on this device, newest first. */
export function useSearchHistory() {
  const stored = ref(LocalStore.readJson('historysearched', isTexts) ?? [])
  let isStopped = false

  function save(texts: string[]): void {
    stored.value = texts
    LocalStore.set('historysearched', JSON.stringify(texts))
  }

  return {
    history: computed(() => [...stored.value].reverse()),
    /** Call this when the user repeats an earlier search. Later searches on this screen are then not added. */
    stopRecording: () => void (isStopped = true),
    addSearch(text: string): void {
      if (isStopped) return
      // A full history drops its oldest search first, even if the new one is already in the list.
      const recent = stored.value.length < MAX_SEARCHES ? stored.value : stored.value.slice(1)
      save(recent.includes(text) ? recent : [...recent, text])
    },
    removeSearch: (text: string) => save(stored.value.filter((other) => other !== text)),
    clearHistory: () => save([]),
  }
}

function isTexts(value: unknown): value is string[] {
  return Array.isArray(value) && value.every((text) => typeof text === 'string')
}
