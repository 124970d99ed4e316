import { computed, shallowRef, type Ref } from 'vue'
import { runFlow, type FlowInput } from '@/flow/runFlow'
import type { FlowTemplate } from '@/flow/types'

interface Upload {
  /** True while pictures or videos are being uploaded. */
  uploading: Readonly<Ref<boolean>>
  /** Ends the upload, and with it the whole flow: nothing is sent, and the screen stays as it is. */
  stop: () => void
  /** As `runFlow`, for a flow that begins with an upload. */
  run: <Template extends FlowTemplate>(
    files: string[],
    template: Template,
    input: FlowInput<Template>,
  ) => ReturnType<typeof runFlow>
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
    async run(files, template, input) {
      const { signal } = (ending.value = files.length ? new AbortController() : undefined) ?? {}
      const outcome = await runFlow(template, { putFSList: () => ({ files, signal }), ...input }, { putFSList: end })
      end()
      return outcome
    },
  }
}
