import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { requestFlat } from '../request'
import type { ApiActionPayload } from '../types'

/** Tools around the laboratory, and what users suggest for the client. */
export const useLabStore = defineStore('lab', {
  state: () => ({}),

  actions: {
    async userSuggestion(payload: ApiActionPayload<{ suggestion: string }>): Promise<void> {
      await requestFlat(payload, { url: ApiEndpoints.USER_SUGGESTION_URL, method: 'post', prefix: 'lab:' })
    },
  },
})
