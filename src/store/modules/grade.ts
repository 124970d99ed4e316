import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { emptyList, setRows } from '../actions/lists'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import type { Grade } from '../records/concrete'

/** The strength grades that can be selected for an order. */
export const useGradeStore = defineStore('grade', {
  state: () => ({
    grades: emptyList<Grade>(),
  }),

  getters: {
    getGrades: (state) => state.grades.data,
  },

  actions: {
    setGrades({ value }: Value<ApiEnvelope<Grade[]>>): void {
      setRows(this.grades, value)
    },
    async fetchGrades(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await request<Grade[]>(payload, {
        url: ApiEndpoints.GRADES_URL,
        prefix: 'grades:',
        data: { limit: -1, filter: { state: ['sss_enabled'] } },
        expects: 'rows',
        // The order guide then offers a default selection.
        getDefaultResponse: ({ isForbidden }) => (isForbidden ? { data: [] } : undefined),
      })
      this.setGrades({ value: reply })
    },
  },
})
