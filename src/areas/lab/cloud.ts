import { platform } from '@/platform'
import { requestRaw } from '@/store/requests/request'

interface CloudService {
  address: string
  clientID: string
  clientSecret: string
}

/** Sends a request to an external cloud service with the app's own credentials. The screen reports errors itself. */
export async function requestCloud<T>(service: CloudService, path: string, data: object, timeout: number): Promise<T> {
  const { address, clientID, clientSecret } = service
  const adapter = platform.nativeHttpAdapter
  const options = { prefix: 'cloud:', authorized: false, tip: false, readOnly: true, adapter } as const
  const { access_token } = await requestRaw<{ access_token: string }>(
    { data: { grant_type: 'client_credentials', client_id: clientID, client_secret: clientSecret } },
    { ...options, url: `${address}/oauth/2.0/token`, timeout: 5000 },
  )
  const url = `${address}${path}?access_token=${encodeURIComponent(access_token)}`
  return requestRaw<T>({ data }, { ...options, url, method: 'post', timeout })
}
