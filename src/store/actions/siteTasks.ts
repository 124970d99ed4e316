import { pathPart } from '@/util/values'
import type { PipeTask, PumpTask } from '../records/siteTask'
import { QUIETLY, settleMove } from '../requests/sent'
import { request, type RequestOptions } from '../requests/request'
import type { ApiActionPayload } from '../types'

interface Step<T> {
  /** The address that moves the task to its next state, and the address of the tasks themselves. */
  url: string
  tasks: string
  prefix: RequestOptions['prefix']
  to: T
  /** The task's state as the user sees it. */
  seen: T | undefined
  show: (state: T) => void
}

/** Moves a crew's task to its next state and shows that at once, because the answer does not contain the task. */
export async function moveSiteTask<T extends (PumpTask | PipeTask)['state']>(
  payload: ApiActionPayload,
  { url: base, tasks, prefix, to, seen, show }: Step<T>,
): Promise<void> {
  const id = pathPart(payload.id)
  const url = `${base}/${id}`
  const settle = settleMove({
    seen,
    to,
    sent: payload.data,
    async read() {
      const now = { url: `${tasks}/${id}`, prefix, reads: 'record', ...QUIETLY } as const
      return (await request<{ state: T }>({}, now)).data
    },
    show: ({ state }) => show(state),
    stateOf: ({ state }) => state,
  })
  await request<unknown>(payload, { url, method: 'put', prefix, settle })
  show(to)
}
