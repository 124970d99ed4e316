import { computed, ref, type ComputedRef } from 'vue'

interface Busy {
  busy: ComputedRef<boolean>
  /** Whether the action of this name is under way. */
  isRunning: (name: string) => boolean
  /** Further taps do nothing until the action has ended, however it ends. */
  run: (action: () => unknown, name?: string) => Promise<void>
}

/** Also those of screens that the user has left. */
const underWay = new Set<Promise<void>>()

let ended = 0

/** Grows with each action: figures of before it may be old. */
export function actionsEnded(): number {
  return ended
}

/** For a screen that shows what the last one was changing when the user left it. */
export function afterActions(follow: () => unknown): void {
  for (const action of underWay) action.then(follow, follow)
}

/** Whether something that the user did is still on its way. */
export function isActing(): boolean {
  return underWay.size > 0
}

/** Buttons of which one works at a time: those of a bar by name, a single one without. */
export function useBusy(): Busy {
  const running = ref<string>()
  return {
    busy: computed(() => running.value !== undefined),
    isRunning: (name) => running.value === name,
    async run(action, name = '') {
      if (running.value !== undefined) return
      running.value = name
      const work = (async () => void (await action()))()
      underWay.add(work)
      try {
        await work
      } finally {
        underWay.delete(work)
        ended += 1
        running.value = undefined
      }
    },
  }
}
