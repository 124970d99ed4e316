import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

/** The access token of the text-to-speech service. */
export const useSpeechStore = defineStore('speech', {
  state: () => ({ ttsToken: { data: { access_token: '' } } as ApiEnvelope<{ access_token: string }> }),

  getters: { getTTSToken: (state) => state.ttsToken.data.access_token },

  actions: {
    async fetchTTSToken(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await request<{ access_token: string }>(payload, {
        url: ApiEndpoints.FETCH_TTS_TOKEN,
        prefix: 'app:',
        expects: 'record',
        forSession: true,
      })
      this.setTTSToken({ value: reply })
    },
    setTTSToken({ value }: Value<ApiEnvelope<{ access_token: string }>>): void {
      this.ttsToken = value
    },
  },
})
