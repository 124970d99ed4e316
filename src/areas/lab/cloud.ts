import { platform } from '@/platform'
import { requestFlat } from '@/store/requests/request'

interface CloudService {
  address: string
  clientID: string
  clientSecret: string
}

/** Asks a cloud service outside the plant, with the client's own credentials. The screen reports failures itself. */
export async function askCloud<T>(service: CloudService, path: string, data: object, timeout: number): Promise<T> {
  const { address, clientID, clientSecret } = service
  const adapter = platform.askByShell
  const silently = { prefix: 'cloud:', authorized: false, tip: false, asks: true, adapter } as const
  const { access_token } = await requestFlat<{ access_token: string }>(
    { data: { grant_type: 'client_credentials', client_id: clientID, client_secret: clientSecret } },
    { ...silently, url: `${address}/oauth/2.0/token`, timeout: 5000 },
  )
  const url = `${address}${path}?access_token=${encodeURIComponent(access_token)}`
  return requestFlat<T>({ data }, { ...silently, url, method: 'post', timeout })
}
