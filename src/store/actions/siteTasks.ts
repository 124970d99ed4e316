import { encodePathSegment } from '@/util/values'
import type { PipeTask, PumpTask } from '../records/siteTask'
import { SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { request, type RequestOptions } from '../requests/request'
import type { ApiActionPayload } from '../types'

interface Transition<T> {
  /** The URL that moves the task to its next state, and the URL of the tasks themselves. */
  url: string
  tasksUrl: string
  prefix: RequestOptions['prefix']
  to: T
  /** The state that the user sees. */
  seen: T | undefined
  show: (state: T) => void
}

/** Moves a crew's task to its next state. Then displays that state, because the response does not contain the task. */
export async function changeSiteTaskState<T extends (PumpTask | PipeTask)['state']>(
  payload: ApiActionPayload,
  { url: base, tasksUrl, prefix, to, seen, show }: Transition<T>,
): Promise<void> {
  const id = encodePathSegment(payload.id)
  const url = `${base}/${id}`
  const findOutcome = findTransitionOutcome({
    seen,
    to,
    sent: payload.data,
    async read() {
      const options = { url: `${tasksUrl}/${id}`, prefix, expects: 'record', ...SILENT_READ } as const
      return (await request<{ state: T }>({}, options)).data
    },
    show: ({ state }) => show(state),
    stateOf: ({ state }) => state,
  })
  await request<unknown>(payload, { url, method: 'put', prefix, findOutcome })
  show(to)
}
