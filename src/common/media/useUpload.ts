import { computed, shallowRef, type Ref } from 'vue'
import { runFlow, type FlowInput } from '@/flow/runFlow'
import type { FlowTemplate } from '@/flow/types'
import { notify } from '@/store/notify'

interface Upload {
  /** True while pictures or videos are being uploaded. */
  uploading: Readonly<Ref<boolean>>
  /** Aborts the upload and the whole flow. The form is not sent, and stays open. Tells the user. */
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
  /** Aborts the running upload. */
  const controller = shallowRef<AbortController>()

  function endUpload(): void {
    controller.value = undefined
  }

  return {
    uploading: computed(() => controller.value !== undefined),
    stop() {
      if (!controller.value) return
      controller.value.abort()
      endUpload()
      notify('上传已取消，内容未发送', 'info')
    },
    async run(files, template, input) {
      controller.value = files.length ? new AbortController() : undefined
      const signal = controller.value?.signal
      const outcome = await runFlow(
        template,
        { putFSList: () => ({ files, signal }), ...input },
        { putFSList: endUpload },
      )
      endUpload()
      return outcome
    },
  }
}
