import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { OPEN_WAYBILL_STATES } from '@/config/vocabulary/waybills'
import { encodePathSegment } from '@/util/values'
import { mergeRow } from '../actions/lists'
import type { MixerCar } from '../records/car'
import type { Waybill } from '../records/waybill'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import { mixersOnly } from './car'

/** The truck on the driver's home screen. `carID` and `carNo` are null if the driver has no truck. */
export interface FocusedMixer {
  carID: string | null
  carNo: string | null
  /** The truck is bound to the driver. */
  boundFlag: boolean
  /** The driver is on duty on this truck. */
  isOnDutyDriver: boolean
}

type MyCarInfo = Pick<FocusedMixer, 'carID' | 'boundFlag'>

/** The signed-in driver's trucks and current trip. */
export const useDriverStore = defineStore('driver', {
  state: () => ({
    driverBoundMixers: [] as MixerCar[],
    driverDutyMixerWaybill: null as Waybill | null,
    driverFocusMixerOID: null as string | null,
    driverFocusMixerNo: null as string | null,
    driverFocusMixerBoundFlag: true,
    driverFocusMixerIsOnDutyDriver: true,
    /** The truck on the my-car page. Not an object, because only strings and booleans are restored after a restart. */
    myCarID: null as string | null,
    myCarBoundFlag: false,
    myCarsInfo: [] as MyCarInfo[],
  }),

  getters: {
    getDriverBoundMixers: (state) => state.driverBoundMixers,
    getDriverDutyMixerWaybill: (state) => state.driverDutyMixerWaybill,
    getDriverFocuseMixerOID: (state) => state.driverFocusMixerOID,
    getDriverFocuseMixerNo: (state) => state.driverFocusMixerNo,
    getDriverFocuseMixerBoundFlag: (state) => state.driverFocusMixerBoundFlag,
    getDriverFocuseMixerIsOnDutyDriver: (state) => state.driverFocusMixerIsOnDutyDriver,
    getMyCarInfo: (state): MyCarInfo => ({ carID: state.myCarID, boundFlag: state.myCarBoundFlag }),
    getMyCarsInfo: (state) => state.myCarsInfo,
  },

  actions: {
    setDriverBoundMixers(cars: MixerCar[]): void {
      this.driverBoundMixers = [...cars]
    },
    async fetchDriverBoundMixers(payload: ListPayload): Promise<ApiEnvelope<MixerCar[]>> {
      const reply = await request<MixerCar[]>(payload, {
        url: `${ApiEndpoints.CAR_DRIVER_BIND_CARS_URL}/${encodePathSegment(payload.id)}`,
        // The misspelling does no harm, because no error text depends on this prefix.
        prefix: 'dirver:',
        data: { ...mixersOnly(payload.data), limit: -1 },
        expects: 'rows',
      })
      this.setDriverBoundMixers(reply.data)
      return reply
    },

    setDriverDutyMixerWaybill({ value }: Value<Waybill | null>): void {
      this.driverDutyMixerWaybill = value
    },
    updateDutyMixerWaybill(waybill: Partial<Waybill>): void {
      if (this.driverDutyMixerWaybill) mergeRow([this.driverDutyMixerWaybill], waybill, 'taskDetailID')
    },
    /** Loads the newest open waybill, which is the one that the driver is working on. */
    async fetchDriverDutyMixerWaybill(payload: ApiActionPayload): Promise<Waybill | null> {
      const reply = await request<Waybill[]>(payload, {
        url: `${ApiEndpoints.PRD_TASK_DETAIL_DRIVER_URL}/${encodePathSegment(payload.id)}`,
        prefix: 'driver:',
        data: { sort: '-createTime', skip: 0, limit: -1, filter: { state: OPEN_WAYBILL_STATES } },
        expects: 'rows',
      })
      const newest = reply.data[0] ?? null
      this.setDriverDutyMixerWaybill({ value: newest })
      return newest
    },

    setDriverFocuseMixerOID({ value }: Value<string | null>): void {
      this.driverFocusMixerOID = value
    },
    setDriverFocuseMixerInfo({ carID, carNo, boundFlag, isOnDutyDriver }: FocusedMixer): void {
      this.driverFocusMixerOID = carID
      this.driverFocusMixerNo = carNo
      this.driverFocusMixerBoundFlag = boundFlag
      this.driverFocusMixerIsOnDutyDriver = isOnDutyDriver
    },
    setDriverFocuseMixerIsOnDutyDriver({ value }: Value<boolean>): void {
      this.driverFocusMixerIsOnDutyDriver = value
    },

    setMyCarInfo({ carID, boundFlag }: MyCarInfo): void {
      this.myCarID = carID
      this.myCarBoundFlag = boundFlag
    },
    setMyCarsInfo({ value }: Value<MyCarInfo[]>): void {
      this.myCarsInfo = [...value]
    },
  },
})
