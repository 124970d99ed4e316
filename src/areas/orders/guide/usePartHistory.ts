import { ref } from 'vue'
import { LocalStore } from '@/util/localStore'

interface StoredParts {
  /** Not used. Always saved as false. */
  visible: boolean
  data: string[]
}

/** Remembers the parts of buildings that were entered in the order guide on this device, to suggest them again. */
export function usePartHistory() {
  const parts = ref(LocalStore.readJson('partHistory', isStoredParts)?.data ?? [])

  return {
    parts,
    addPart(part: string) {
      if (!part) return
      parts.value = [...parts.value.filter((other) => other !== part), part]
      LocalStore.set('partHistory', JSON.stringify({ visible: false, data: parts.value } satisfies StoredParts))
    },
    /** Removes the part from the list. Local storage is only updated when the next part is added. */
    removePart(part: string) {
      parts.value = parts.value.filter((other) => other !== part)
    },
  }
}

function isStoredParts(value: unknown): value is StoredParts {
  const { data } = (value ?? {}) as Partial<StoredParts>
  return Array.isArray(data) && data.every((part) => typeof part === 'string')
}
