import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { emptyList, setRows } from '../actions/lists'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import type { Feature } from '../records/concrete'

/** The concrete features that can be selected for an order. */
export const useFeatureStore = defineStore('feature', {
  state: () => ({
    features: emptyList<Feature>(),
  }),

  getters: {
    getFeatures: (state) => state.features.data,
  },

  actions: {
    setFeatures({ value }: Value<ApiEnvelope<Feature[]>>): void {
      setRows(this.features, value)
    },
    async fetchFeatures(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await request<Feature[]>(payload, {
        url: ApiEndpoints.FEATURES_URL,
        prefix: 'features:',
        data: { limit: -1, filter: { state: ['schs_enabled'] } },
        expects: 'rows',
      })
      this.setFeatures({ value: reply })
    },
  },
})
