import { onScopeDispose, shallowReactive } from 'vue'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { onNewDay } from './onNewDay'
import { MINUTE_MS, useTimedRefresh } from './useTimedRefresh'

export interface DataLoader<Params, Data> {
  /** The latest data. It stays until newer data has loaded, or until midnight. */
  readonly data: Data | undefined
  /** The parameters of the latest data or, before there is any, of the latest request. */
  readonly params: Params | undefined
  /** The parameters of the running request. */
  readonly pendingParams: Params | undefined
  readonly busy: boolean
  /** Whether the last request failed. Stays true while the next one is running. */
  readonly failed: boolean
  load: (params: Params) => Promise<void>
}

/**
 * Loads data for parameters that can change, such as a period that the user selects. A new request aborts the previous
 * one.
 *
 * After a request without a response, `params` are loaded again every minute and when the device is back online. While
 * older data is shown, these are its parameters, not those of the failed request.
 *
 * At midnight, the data is cleared and loaded again, because most data belongs to a day or a month. Set
 * `keepAtMidnight` for data that doesn't.
 */
export function useDataLoader<Params, Data>(
  fetch: (params: Params, signal: AbortSignal) => Promise<Data>,
  { keepAtMidnight = false } = {},
): DataLoader<Params, Data> {
  let abortController = new AbortController()
  onScopeDispose(() => abortController.abort())

  const loader = shallowReactive({
    data: undefined as Data | undefined,
    params: undefined as Params | undefined,
    pendingParams: undefined as Params | undefined,
    busy: false,
    failed: false,
    load,
  })
  let hasNoResponse = false
  useTimedRefresh(reload, MINUTE_MS, () => hasNoResponse)
  if (!keepAtMidnight) {
    onNewDay(() => {
      loader.data = undefined
      return reload()
    })
  }

  async function reload(): Promise<void> {
    const params = loader.pendingParams ?? loader.params
    if (params !== undefined) await load(params)
  }

  async function load(params: Params): Promise<void> {
    abortController.abort()
    const { signal } = (abortController = new AbortController())
    hasNoResponse = false
    if (loader.data === undefined) loader.params = params
    Object.assign(loader, { busy: true, pendingParams: params })
    try {
      const data = await fetch(params, signal)
      if (signal.aborted) return
      Object.assign(loader, { data, params: params, failed: false })
    } catch (error) {
      if (signal.aborted) return
      if (!(error instanceof RequestError || error instanceof Abandoned)) throw error
      loader.failed = true
      hasNoResponse = hasNoServiceResponse(error)
    } finally {
      if (!signal.aborted) Object.assign(loader, { busy: false, pendingParams: undefined })
    }
  }
  return loader
}
