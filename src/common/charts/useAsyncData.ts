import { onScopeDispose, shallowReactive } from 'vue'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { onNewDay } from '../page/onNewDay'
import { MINUTE, useTimedRefresh } from '../page/useTimedRefresh'

export interface AsyncData<Params, Data> {
  /** The latest data. It stays until newer data has loaded. */
  readonly reply: Data | undefined
  /** The parameters of the latest data or, before there is any, of the latest request. */
  readonly choice: Params | undefined
  /** The parameters of the running request. */
  readonly wanted: Params | undefined
  readonly busy: boolean
  /** The last request failed, and the user has seen an error message. */
  readonly failed: boolean
  load: (params: Params) => Promise<void>
}

/**
 * Loads data for parameters that can change, such as a period that the user selects. A new request aborts the previous
 * one. After a connection error, it retries every minute and when the device is back online.
 *
 * At midnight, the data is cleared and loaded again, because most data belongs to a day or a month. Set `lasting` for
 * data that doesn't.
 */
export function useAsyncData<Params, Data>(
  fetch: (params: Params, signal: AbortSignal) => Promise<Data>,
  { lasting = false } = {},
): AsyncData<Params, Data> {
  let abortController = new AbortController()
  onScopeDispose(() => abortController.abort())

  const loader = shallowReactive({
    reply: undefined as Data | undefined,
    choice: undefined as Params | undefined,
    wanted: undefined as Params | undefined,
    busy: false,
    failed: false,
    load,
  })
  let hasNoResponse = false
  useTimedRefresh(reload, MINUTE, () => hasNoResponse)
  if (!lasting) {
    onNewDay(() => {
      loader.reply = undefined
      return reload()
    })
  }

  async function reload(): Promise<void> {
    const params = loader.wanted ?? loader.choice
    if (params !== undefined) await load(params)
  }

  async function load(params: Params): Promise<void> {
    abortController.abort()
    const { signal } = (abortController = new AbortController())
    hasNoResponse = false
    if (loader.reply === undefined) loader.choice = params
    Object.assign(loader, { busy: true, wanted: params })
    try {
      const reply = await fetch(params, signal)
      if (signal.aborted) return
      Object.assign(loader, { reply, choice: params, failed: false })
    } catch (error) {
      if (signal.aborted) return
      if (!(error instanceof RequestError || error instanceof Abandoned)) throw error
      loader.failed = true
      hasNoResponse = hasNoServiceResponse(error)
    } finally {
      if (!signal.aborted) Object.assign(loader, { busy: false, wanted: undefined })
    }
  }
  return loader
}
