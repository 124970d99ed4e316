import { computed, nextTick, ref, type ComputedRef } from 'vue'
import { clearError } from '@/store/notify'
import { trackAction } from '@/store/requests/inFlight'
import { saveFocus } from '@/ui/layers'

interface Busy {
  busy: ComputedRef<boolean>
  /** Whether the action with this name is running. */
  isRunning: (name: string) => boolean
  /** Runs the action. Further taps are ignored until it has ended or failed. */
  run: (action: () => unknown, name?: string) => Promise<void>
}

/**
 * Lets a group of buttons run only one action at a time. Pass a `name` to `run` if `isRunning` must tell the actions
 * apart, for example to show a spinner in the button that the user has tapped.
 */
export function useBusy(): Busy {
  const running = ref<string>()
  return {
    busy: computed(() => running.value !== undefined),
    isRunning: (name) => running.value === name,
    async run(action, name = '') {
      if (running.value !== undefined) return
      running.value = name
      clearError()
      // The button is disabled while the action runs, and loses the focus.
      const restoreFocus = saveFocus()
      // Track the action before it sends its first request.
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
