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

/** Returns a crew's task without changing the store, even if the user has left the screen. */
export async function readSiteTask<T>(
  { id }: ApiActionPayload,
  { tasksUrl, prefix }: Pick<Transition<unknown>, 'tasksUrl' | 'prefix'>,
): Promise<T> {
  const url = `${tasksUrl}/${encodePathSegment(id)}`
  return (await request<T>({}, { url, prefix, expects: 'record', ...SILENT_READ })).data
}

/** Moves a crew's task to its next state. Then displays that state, because the response does not contain the task. */
export async function changeSiteTaskState<T extends (PumpTask | PipeTask)['state']>(
  payload: ApiActionPayload,
  { url: base, tasksUrl, prefix, to, seen, show }: Transition<T>,
): Promise<void> {
  const url = `${base}/${encodePathSegment(payload.id)}`
  const findOutcome = findTransitionOutcome({
    seen,
    to,
    sent: payload.data,
    read: () => readSiteTask<{ state: T }>(payload, { tasksUrl, prefix }),
    show: ({ state }) => show(state),
    stateOf: ({ state }) => state,
  })
  await request<unknown>(payload, { url, method: 'put', prefix, findOutcome })
  show(to)
}
