import { computed, nextTick, ref, type ComputedRef } from 'vue'
import { trackAction } from '@/store/requests/inFlight'
import { saveFocus } from '@/ui/layers'

interface Busy {
  busy: ComputedRef<boolean>
  /** Whether the action of this name is under way. */
  isRunning: (name: string) => boolean
  /** Runs the action; further taps do nothing until it has ended, however it ends. */
  run: (action: () => unknown, name?: string) => Promise<void>
}

/** For buttons of which only one may work at a time. Those of a bar pass their names, a single button needs none. */
export function useBusy(): Busy {
  const running = ref<string>()
  return {
    busy: computed(() => running.value !== undefined),
    isRunning: (name) => running.value === name,
    async run(action, name = '') {
      if (running.value !== undefined) return
      running.value = name
      // A button that waits cannot hold the focus.
      const restoreFocus = saveFocus()
      // It is known as the user's own before it asks anything.
      const work = Promise.resolve().then(action)
      trackAction(work)
      try {
        await work
      } finally {
        running.value = undefined
        void nextTick(restoreFocus)
      }
    },
  }
}
