import { CapacitorHttp } from '@capacitor/core'
import axios, { AxiosError, type AxiosAdapter } from 'axios'

/** Sends requests with the native HTTP client, so that the service doesn't need to allow cross-origin requests. */
export const nativeHttpAdapter: AxiosAdapter = async (config) => {
  const { method, headers, data, timeout } = config
  const nativeResponse = await CapacitorHttp.request({
    url: axios.getUri(config),
    method: method?.toUpperCase(),
    headers: headers.toJSON(true) as Record<string, string>,
    data,
    connectTimeout: timeout,
    readTimeout: timeout,
  })
  const response = { ...nativeResponse, statusText: '', config }
  if (nativeResponse.status < 300) return response
  throw new AxiosError(`answered with status ${nativeResponse.status}`, undefined, config, undefined, response)
}
