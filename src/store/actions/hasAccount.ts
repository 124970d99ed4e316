import { ApiEndpoints } from '@/config/endpoints'
import { request } from '../requests/request'
import type { ApiActionPayload } from '../types'

/** Resolves to true if the phone number has an account. Works without a sign-in. */
export async function hasAccount(payload: ApiActionPayload<{ mobileNo: string }>): Promise<boolean> {
  const reply = await request<boolean>(payload, {
    url: ApiEndpoints.AUTH_ACTIONS_CHECK_EXIST_NEW_URL,
    method: 'post',
    prefix: 'register:',
    authorized: false,
    readOnly: true,
    tip: false,
  })
  return reply.data
}
