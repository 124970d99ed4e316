import { computed, ref, type ComputedRef } from 'vue'
import { followAction } from '@/store/requests/underWay'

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
      let end = () => {}
      followAction(new Promise<void>((ended) => (end = ended)))
      try {
        await action()
      } finally {
        running.value = undefined
        end()
      }
    },
  }
}
