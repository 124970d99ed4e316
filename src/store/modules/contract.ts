import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { CONFIRM_RESEND } from '../requests/createRequests'
import { pqeReply, type PqeEnvelope } from '../requests/pqeRequest'
import type { ApiActionPayload, Value } from '../types'

interface TempContractBody {
  customerName: string
  projectName: string
  /** Kilometres to the site. */
  distance: number | string
}

/** Temporary contracts, which let customers without a contract place orders. */
export const useContractStore = defineStore('contract', {
  state: () => ({
    /** Response to the last `createTempContract`. */
    contract: null as PqeEnvelope | null,
  }),

  getters: {
    getContract: (state) => state.contract ?? undefined,
  },

  actions: {
    setContract({ value }: Value<PqeEnvelope>): void {
      this.contract = value
    },
    async createTempContract(payload: ApiActionPayload<TempContractBody>): Promise<void> {
      const url = ApiEndpoints.PQE_CONTRACT_CREATE_TEMP_URL
      const reply = await pqeReply(payload, { url, prefix: 'contract:', confirmResend: CONFIRM_RESEND })
      this.setContract({ value: reply })
    },
  },
})
