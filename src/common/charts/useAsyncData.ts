import { onScopeDispose, shallowReactive } from 'vue'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { onNewDay } from '../page/onNewDay'
import { MINUTE, useTimedRefresh } from '../page/useTimedRefresh'

export interface Figures<C, T> {
  /** The newest answer, and the choice that it belongs to; before it comes, the last one that was asked for. */
  readonly reply: T | undefined
  readonly choice: C | undefined
  /** The choice that is being loaded. */
  readonly wanted: C | undefined
  readonly busy: boolean
  /** The last request failed; the user has been told. */
  readonly failed: boolean
  load: (choice: C) => Promise<void>
}

/**
 * Loads figures for each choice, such as a period. The newest request wins. Until it is answered, or if it fails, the
 * last answer stays, but only for its day: most figures are named after a day or a month. What is `lasting` is not.
 */
export function useAsyncData<C, T>(
  fetch: (choice: C, signal: AbortSignal) => Promise<T>,
  { lasting = false } = {},
): Figures<C, T> {
  let underway = new AbortController()
  onScopeDispose(() => underway.abort())

  const figures = shallowReactive({
    reply: undefined as T | undefined,
    choice: undefined as C | undefined,
    wanted: undefined as C | undefined,
    busy: false,
    failed: false,
    load,
  })
  let isLost = false
  useTimedRefresh(reloadApp, MINUTE, () => isLost)
  if (!lasting) {
    onNewDay(() => {
      figures.reply = undefined
      return reloadApp()
    })
  }

  async function reloadApp(): Promise<void> {
    const choice = figures.wanted ?? figures.choice
    if (choice !== undefined) await load(choice)
  }

  async function load(choice: C): Promise<void> {
    underway.abort()
    const { signal } = (underway = new AbortController())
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
