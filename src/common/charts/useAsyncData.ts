import { onScopeDispose, shallowReactive } from 'vue'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { onNewDay } from '../page/onNewDay'
import { MINUTE, useTimedRefresh } from '../page/useTimedRefresh'

export interface AsyncData<C, T> {
  /** The latest data. */
  readonly reply: T | undefined
  /** The choice that `reply` belongs to or, before there is any data, the latest choice. */
  readonly choice: C | undefined
  /** The choice that is being loaded. */
  readonly wanted: C | undefined
  readonly busy: boolean
  /** The last request failed, and the user has seen an error message. */
  readonly failed: boolean
  load: (choice: C) => Promise<void>
}

/**
 * Loads data for the user's choice, such as a period. A new request aborts the previous one. The old data stays until
 * the new data has loaded. At midnight it is cleared, because most data belongs to a day or a month; set `lasting` for
 * data that doesn't.
 */
export function useAsyncData<C, T>(
  fetch: (choice: C, signal: AbortSignal) => Promise<T>,
  { lasting = false } = {},
): AsyncData<C, T> {
  let abortController = new AbortController()
  onScopeDispose(() => abortController.abort())

  const figures = shallowReactive({
    reply: undefined as T | undefined,
    choice: undefined as C | undefined,
    wanted: undefined as C | undefined,
    busy: false,
    failed: false,
    load,
  })
  let isLost = false
  useTimedRefresh(reload, MINUTE, () => isLost)
  if (!lasting) {
    onNewDay(() => {
      figures.reply = undefined
      return reload()
    })
  }

  async function reload(): Promise<void> {
    const choice = figures.wanted ?? figures.choice
    if (choice !== undefined) await load(choice)
  }

  async function load(choice: C): Promise<void> {
    abortController.abort()
    const { signal } = (abortController = new AbortController())
    isLost = false
    if (figures.reply === undefined) figures.choice = choice
    Object.assign(figures, { busy: true, wanted: choice })
    try {
      const reply = await fetch(choice, signal)
      if (signal.aborted) return
      Object.assign(figures, { reply, choice, failed: false })
    } catch (error) {
      if (signal.aborted) return
      if (!(error instanceof RequestError || error instanceof Abandoned)) throw error
      figures.failed = true
      isLost = hasNoServiceResponse(error)
    } finally {
      if (!signal.aborted) Object.assign(figures, { busy: false, wanted: undefined })
    }
  }
  return figures
}
