import { onScopeDispose, shallowReactive } from 'vue'
import { hasNoServiceResponse, RequestError } from '@/store/requests/requestError'
import { Abandoned } from '@/store/requests/context'
import { onNewDay } from './onNewDay'
import { reloadAfterBreak } from './reloadAfterBreak'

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
  /** Updates the data. Until that succeeds, the old data is shown as if nothing was loading. */
  update: () => Promise<void>
}

/**
 * Loads data for parameters that can change, such as a period that the user selects. A new request aborts the previous
 * one.
 *
 * After a request without a response, `params` are loaded again every minute and when the device is back online. While
 * older data is shown, these are its parameters, not those of the failed request.
 *
 * When the data gets old, it is updated; see `reloadAfterBreak`. At midnight, it is cleared first, because most data
 * belongs to a day or a month, and `newDayParams` are loaded if they are set. Set `autoReload` to false for data that needs
 * neither, for example because the caller reloads it.
 */
export function useDataLoader<Params, Data>(
  fetch: (params: Params, signal: AbortSignal) => Promise<Data>,
  { autoReload = true, newDayParams }: { autoReload?: boolean; newDayParams?: Params } = {},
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
    update,
  })
  /** The time of the last request; 0 if it got no response. */
  let loadTime = Date.now()
  // Without `autoReload`, the data never gets old, but a request without a response is still repeated.
  reloadAfterBreak(update, () => (autoReload || !loadTime ? loadTime : Date.now()))
  if (autoReload) {
    onNewDay(() => {
      loader.data = undefined
      const params = loader.pendingParams ?? loader.params
      return params !== undefined && load(newDayParams ?? params)
    })
  }

  async function load(params: Params): Promise<void> {
    if (loader.data === undefined) loader.params = params
    const signal = startRequest()
    Object.assign(loader, { busy: true, pendingParams: params })
    try {
      await fetchData(params, signal)
    } catch (error) {
      if (signal.aborted) return
      if (!(error instanceof RequestError || error instanceof Abandoned)) throw error
      loader.failed = true
    } finally {
      if (!signal.aborted) Object.assign(loader, { busy: false, pendingParams: undefined })
    }
  }

  async function update(): Promise<void> {
    const { params, busy, failed } = loader
    if (params === undefined || busy) return
    await (failed ? load(params) : fetchData(params, startRequest()))
  }

  function startRequest(): AbortSignal {
    abortController.abort()
    abortController = new AbortController()
    return abortController.signal
  }

  async function fetchData(params: Params, signal: AbortSignal): Promise<void> {
    loadTime = Date.now()
    try {
      const data = await fetch(params, signal)
      if (!signal.aborted) Object.assign(loader, { data, params, failed: false })
    } catch (error) {
      if (!signal.aborted && hasNoServiceResponse(error)) loadTime = 0
      throw error
    }
  }
  return loader
}
