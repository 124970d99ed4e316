import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { emptyList, setRows } from '../actions/lists'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import type { Rmcplant } from '../records/plant'

/** The tenant's mixing lines. */
export const useRmcplantsStore = defineStore('rmcplants', {
  state: () => ({
    rmcplants: emptyList<Rmcplant>(),
  }),

  getters: {
    getAllRmcplants: (state) => state.rmcplants.data,
  },

  actions: {
    setRmcplants({ value }: Value<ApiEnvelope<Rmcplant[]>>): void {
      setRows(this.rmcplants, value)
    },
    async fetchRmcplants(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await request<Rmcplant[]>(payload, {
        url: ApiEndpoints.RMCPLANTS_URL,
        prefix: 'rmcplants:',
        data: { sort: 'index' },
        expects: 'rows',
      })
      this.setRmcplants({ value: reply })
    },
  },
})
