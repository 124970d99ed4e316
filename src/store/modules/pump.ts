import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { emptyList, setRows } from '../lists'
import type { MixerCar } from '../records/car'
import { request } from '../request'
import type { ApiActionPayload, ApiEnvelope, ListQuery, Value } from '../types'

type PumpCars = ApiEnvelope<MixerCar[]>

/** The pumps and their crews' work. */
export const usePumpStore = defineStore('pump', {
  state: () => ({
    /** The last answer, and beside it all that came since the list was cleared. */
    pumps: { ...emptyList<MixerCar>(), list: [] as MixerCar[] },
  }),

  getters: {
    getAllPumpCars: (state) => state.pumps.data,
    getPumpsList: (state) => state.pumps.list,
  },

  actions: {
    setPumps({ value }: Value<PumpCars>): void {
      setRows(this.pumps, value)
      this.pumps.list.push(...value.data)
    },
    clearPumpList(): void {
      this.pumps.list = []
    },
    async fetchAllPumpCars(payload: ApiActionPayload<ListQuery>): Promise<PumpCars> {
      const filter = { species: ['scsp_fixed_pump', 'scsp_portable_pump'], 'state@NOT IN': ['scst_disabled'] }
      const reply = await request<MixerCar[]>(payload, {
        url: ApiEndpoints.CAR_URL,
        prefix: 'pump:',
        data: { ...payload.data, filter },
        reads: 'rows',
      })
      this.setPumps({ value: reply })
      return reply
    },
  },
})
