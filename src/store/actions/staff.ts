import { ApiEndpoints } from '@/config/endpoints'
import type { UserRecord } from '../records/user'
import { request, type RequestOptions } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope } from '../types'

type Job = 'pumpman' | 'pump_driver' | 'mixer_driver' | 'plumber'

/** Returns the plant's active employees who have one of these jobs, sorted by pinyin. */
export function requestStaff(
  { vm, signal }: ApiActionPayload,
  prefix: RequestOptions['prefix'],
  jobs: readonly Job[],
): Promise<ApiEnvelope<UserRecord[]>> {
  return request<UserRecord[]>(
    { vm, signal },
    {
      url: ApiEndpoints.USERS_LIST_URL,
      prefix,
      data: { sort: 'pinyin', limit: -1, filter: { is_System: false, state: [1], job_code: jobs } },
      expects: 'rows',
    },
  )
}
