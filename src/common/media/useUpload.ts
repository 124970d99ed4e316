import { computed, shallowRef, type Ref } from 'vue'
import { EventNames } from '@/flow/eventNames'
import { runFlow } from '@/flow/runFlow'

interface Upload {
  /** True while pictures or videos are being uploaded. */
  uploading: Readonly<Ref<boolean>>
  /** Ends the upload, and with it the whole flow: nothing is sent, and the screen stays as it is. */
  stop: () => void
  /** As `runFlow`, for a flow that begins with an upload. */
  run: (files: string[], ...flow: Parameters<typeof runFlow>) => ReturnType<typeof runFlow>
}

/** Sends what has pictures, given as data URLs. */
export function useUpload(): Upload {
  const ending = shallowRef<AbortController>()

  function end(): void {
    ending.value = undefined
  }

  return {
    uploading: computed(() => ending.value !== undefined),
    stop() {
      ending.value?.abort()
      end()
    },
    async run(files, template, params, hooks) {
      const { signal } = (ending.value = files.length ? new AbortController() : undefined) ?? {}
      const input = (found: Parameters<NonNullable<typeof params>>[0]) => ({ files, signal, ...params?.(found) })
      const outcome = await runFlow(template, input, { [EventNames.ePutFSList]: end, ...hooks })
      end()
      return outcome
    },
  }
}
