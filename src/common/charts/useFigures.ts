import { onScopeDispose, shallowReactive } from 'vue'
import { onNewDay } from '../page/onNewDay'
import { RequestError } from '@/store/requests/request'
import { Abandoned } from '@/store/requests/waiting'

export interface Figures<C, T> {
  /** The newest answer, and the choice that it belongs to. */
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
 * last answer stays, but only for its day: most figures are named after a day or a month.
 */
export function useFigures<C, T>(fetch: (choice: C, signal: AbortSignal) => Promise<T>): Figures<C, T> {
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
  let newest = Promise.resolve()
  let failure: unknown
  /** What the screen asked for when it opened: without an answer, it is asked for again. */
  let first: C | undefined

  const loadAnew = onNewDay(
    async () => {
      const choice = figures.wanted ?? figures.choice ?? first
      if (choice === undefined) return
      newest = ask(choice)
      await newest
      // What loads with the rows beside it may have taken its place.
      await newest
      if (figures.failed) throw failure
    },
    () => (figures.reply = undefined),
  )

  function load(choice: C): Promise<void> {
    first ??= choice
    figures.wanted = choice
    return loadAnew()
  }

  async function ask(choice: C): Promise<void> {
    underway.abort()
    const { signal } = (underway = new AbortController())
    Object.assign(figures, { busy: true, wanted: choice })
    try {
      const reply = await fetch(choice, signal)
      if (signal.aborted) return
      Object.assign(figures, { reply, choice, failed: false })
    } catch (error) {
      if (signal.aborted) return
      if (!(error instanceof RequestError || error instanceof Abandoned)) throw error
      figures.failed = true
      failure = error
    } finally {
      if (!signal.aborted) Object.assign(figures, { busy: false, wanted: undefined })
    }
  }
  return figures
}
