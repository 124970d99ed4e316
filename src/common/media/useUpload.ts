import { computed, shallowRef, type Ref } from 'vue'
import { runFlow, type FlowInput } from '@/flow/runFlow'
import type { FlowTemplate } from '@/flow/types'

interface Upload {
  /** True while pictures or videos are being uploaded. */
  uploading: Readonly<Ref<boolean>>
  /** Aborts the upload and the whole flow: nothing is sent, and the screen stays as it is. */
  stop: () => void
  /** Runs a flow that starts by uploading the files. */
  run: <Template extends FlowTemplate>(
    files: string[],
    template: Template,
    input: FlowInput<Template>,
  ) => ReturnType<typeof runFlow>
}

/** Runs flows that upload pictures and videos, given as data URLs. */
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
