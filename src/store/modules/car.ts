import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { changeDuty } from '../actions/duty'
import { emptyList, mergeRecord, setRows } from '../actions/lists'
import type { CarInfo, CarState, GnssPosition, MixerCar, MixerQueueEntry } from '../records/car'
import { SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { request, type RequestOptions } from '../requests/request'
import { RequestError } from '../requests/requestError'
import { showTips } from '../requests/tips'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, ListQuery, Value } from '../types'
import { useLoginStore } from './login'

/** 0 within the plant's geofence, 1 outside it, 2 without satellite data. */
type BaseGeoFenceFlag = 0 | 1 | 2

const NO_GPS = 'GPS data not found'

/** Mixer trucks: the fleet, and the details, position and duty of one truck. */
export const useCarStore = defineStore('car', {
  state: () => ({
    cars: emptyList<MixerCar>(),
    carInfo: { data: emptyCar() },
    /** Id of the vehicle that the map, its own page or its message history shows. */
    nowCarID: null as string | null,
    location: {} as Partial<ApiEnvelope<GnssPosition>>,
    /** Id of the last truck whose position could not be loaded for a customer. */
    noLocationCarOID: null as string | null,
    insideBaseGeoFenceFlag: 0 as BaseGeoFenceFlag,
    mixerQueue: emptyList<MixerQueueEntry>(),
  }),

  getters: {
    getAllMixerCars: (state) => state.cars.data,
    getCarsTotal: (state) => state.cars.total ?? undefined,
    getCarInfo: (state) => state.carInfo.data,
    getCarState: (state) => state.carInfo.data.state,
    getOnDutyDriverOID: (state) => state.carInfo.data.onDutyDriverOID,
    getCarOID: (state) => state.nowCarID ?? undefined,
    getCarLocation: (state) => state.location.data,
    getNoGPSCarOID: (state) => state.noLocationCarOID,
    getInsideBaseGeoFenceFlag: (state) => state.insideBaseGeoFenceFlag,
    getMixerQueue: (state) => state.mixerQueue.data,
  },

  actions: {
    setCarOID({ value }: Value<string | null>): void {
      this.nowCarID = value
    },

    setCars({ value }: Value<ApiEnvelope<MixerCar[]>>): void {
      setRows(this.cars, value)
    },
    fetchAllMixerCars(payload: ListPayload): Promise<ApiEnvelope<MixerCar[]>> {
      return storeResponse(this.readMixerCars(payload), this.setCars)
    },
    /** Returns trucks without changing the store's list, for screens that keep their own. */
    readMixerCars(payload: ListPayload): Promise<ApiEnvelope<MixerCar[]>> {
      return request<MixerCar[]>(payload, {
        url: ApiEndpoints.CAR_URL,
        prefix: 'car:',
        data: mixersOnly(payload.data),
        expects: 'rows',
      })
    },

    clearCarInfo(): void {
      this.carInfo.data = emptyCar()
    },
    setCarInfo({ value }: Value<ApiEnvelope<MixerCar>>): void {
      this.updateCarInfo({ value: value.data })
    },
    updateCarInfo({ value }: Value<Partial<MixerCar>>): void {
      this.carInfo.data = { ...emptyCar(), ...mergeRecord<CarInfo>(this.carInfo.data, value, 'carID') }
    },
    fetchCarInfo(
      payload: ApiActionPayload,
      options?: Pick<RequestOptions, 'forSession'>,
    ): Promise<ApiEnvelope<MixerCar>> {
      const onFailure = () => this.clearCarInfo()
      return storeResponse(requestCar(payload, { slot: 'carInfo', onFailure, ...options }), this.setCarInfo)
    },

    /** Returns one truck without changing `carInfo`. */
    readMixerCar(payload: ApiActionPayload): Promise<ApiEnvelope<MixerCar>> {
      return requestCar(payload)
    },

    setCarLocation({ value }: Value<Partial<ApiEnvelope<GnssPosition>>>): void {
      this.location = value
    },
    setNoGPSCarOID({ value }: Value<string | null>): void {
      this.noLocationCarOID = value
    },
    fetchCarLocation(payload: ApiActionPayload): Promise<ApiEnvelope<GnssPosition>> {
      return storeResponse(requestPosition(payload), this.setCarLocation)
    },
    /** Resolves to undefined if the position can't be loaded. The map then estimates it from the truck's state. */
    async fetchCarLocationForCustomer(payload: ApiActionPayload): Promise<GnssPosition | undefined> {
      try {
        const reply = await requestPosition(payload, { tip: false })
        this.setCarLocation({ value: reply })
        return reply.data
      } catch (error) {
        if (!(error instanceof RequestError)) throw error
        this.setCarLocation({ value: {} })
        this.setNoGPSCarOID({ value: String(payload.id) })
        return undefined
      }
    },

    setInsideBaseGeoFenceFlag({ value }: Value<BaseGeoFenceFlag>): void {
      this.insideBaseGeoFenceFlag = value
    },
    /**
     * Checks whether the truck is within the plant's geofence. Missing satellite data is a result, not an error. The check
     * continues after the driver has left the screen, because they may already have confirmed the action.
     */
    async judgeCarInsideBaseGeoFence(payload: ApiActionPayload): Promise<void> {
      try {
        const check = { ...payload, data: { coordsys: 'GCJ02', gfcheck: 1 } }
        const { data } = await requestPosition(check, { tip: false, forSession: true })
        this.setInsideBaseGeoFenceFlag({ value: data.insideBaseGeoFence === true ? 0 : 1 })
      } catch (error) {
        if (!(error instanceof RequestError)) throw error
        if (error.serverMessage !== NO_GPS) {
          showTips(payload.vm, error)
          throw error
        }
        this.setInsideBaseGeoFenceFlag({ value: 2 })
      }
    },

    setOnDutyDriverOID({ value }: Value<string>): void {
      this.carInfo.data.onDutyDriverOID = value
    },
    setCarState(state: CarState): void {
      this.carInfo.data.state = state
    },
    async driverOnDuty(payload: ApiActionPayload): Promise<ApiEnvelope<MixerCar>> {
      const reply = await sendDutyChange(payload, 'driver/on-duty')
      if (isStillShown(payload)) this.setOnDutyDriverOID({ value: reply.data.onDutyDriverOID ?? '' })
      return reply
    },
    async driverOffDuty(payload: ApiActionPayload): Promise<ApiEnvelope<MixerCar>> {
      const reply = await sendDutyChange(payload, 'off-duty')
      if (isStillShown(payload)) this.setOnDutyDriverOID({ value: reply.data.onDutyDriverOID ?? '' })
      return reply
    },
    async driverPause(payload: ApiActionPayload): Promise<ApiEnvelope<MixerCar>> {
      const reply = await changeState(payload, 'pause', 'scst_suspended')
      if (isStillShown(payload)) this.setCarState(reply.data.state)
      return reply
    },
    async driverStandby(payload: ApiActionPayload): Promise<ApiEnvelope<MixerCar>> {
      const reply = await changeState(payload, 'stand-by', 'scst_in', { driverID: useLoginStore().getUserId })
      if (isStillShown(payload)) this.setCarState(reply.data.state)
      return reply
    },

    setMixerQueue({ value }: Value<ApiEnvelope<MixerQueueEntry[]>>): void {
      setRows(this.mixerQueue, value)
    },
    fetchMixingTruckQueue(payload: ApiActionPayload = {}): Promise<ApiEnvelope<MixerQueueEntry[]>> {
      const responsePromise = request<MixerQueueEntry[]>(payload, {
        url: ApiEndpoints.MIXING_TRUCK_QUEUE_URL,
        prefix: 'car:',
        data: { limit: -1 },
        expects: 'rows',
      })
      return storeResponse(responsePromise, this.setMixerQueue)
    },
  },
})

function emptyCar(): CarInfo {
  return { carID: '', state: '', onDutyDriverOID: '' }
}

/** Limits a query to mixer trucks. Replaces the caller's `species` filter. */
export function mixersOnly(query: ListQuery = {}): ListQuery {
  return { ...query, filter: { ...query.filter, species: ['scsp_mixer'] } }
}

/** Loads a truck's last position. The server sends the truck's number and speed under either of two names. */
async function requestPosition(
  payload: ApiActionPayload,
  options?: Pick<RequestOptions, 'tip' | 'forSession'>,
): Promise<ApiEnvelope<GnssPosition>> {
  const reply = await request<GnssPosition & { carNo?: string; vec?: number }>(payload, {
    url: `${ApiEndpoints.CAR_LAST_GNSS_INFO_URL}/${encodePathSegment(payload.id)}`,
    prefix: 'car:',
    expects: 'record',
    ...options,
  })
  const { code = reply.data.carNo, vec1 = reply.data.vec } = reply.data
  return { ...reply, data: { ...reply.data, code, vec1 } }
}

/** Returns false if the user has opened another truck since the request was sent. */
function isStillShown({ id }: ApiActionPayload): boolean {
  const { carID } = useCarStore().getCarInfo
  return !carID || carID === id
}

function requestCar(payload: ApiActionPayload, options?: Partial<RequestOptions>): Promise<ApiEnvelope<MixerCar>> {
  const url = `${ApiEndpoints.CAR_URL}/${encodePathSegment(payload.id)}`
  return request<MixerCar>(payload, { url, prefix: 'car:', expects: 'record', ...options })
}

function sendDutyChange(
  payload: ApiActionPayload,
  action: 'driver/on-duty' | 'off-duty',
): Promise<ApiEnvelope<MixerCar>> {
  const userID = useLoginStore().getUserId
  return changeDuty<MixerCar>(payload, {
    url: `${ApiEndpoints.MIXING_TRUCK_URL}/${action}/${encodePathSegment(payload.id)}`,
    prefix: 'car:',
    expects: 'record',
    startsDuty: action === 'driver/on-duty',
    read: () => readCar(payload.id),
    isUserOnDuty: ({ onDutyDriverOID }) => onDutyDriverOID === userID,
  })
}

/** Pauses a truck in the queue, or ends its pause. */
function changeState(
  payload: ApiActionPayload,
  action: 'pause' | 'stand-by',
  to: CarState,
  data: object | null = null,
): Promise<ApiEnvelope<MixerCar>> {
  const { carID, state } = useCarStore().getCarInfo
  const seen = carID === payload.id ? state : undefined
  return request<MixerCar>(payload, {
    url: `${ApiEndpoints.MIXING_TRUCK_URL}/${action}/${encodePathSegment(payload.id)}`,
    method: 'put',
    prefix: 'car:',
    data,
    expects: 'record',
    findOutcome: findTransitionOutcome({ seen, to, read: () => readCar(payload.id), stateOf: (car) => car.state }),
  })
}

async function readCar(id: ApiActionPayload['id']): Promise<MixerCar> {
  return (await requestCar({ id }, SILENT_READ)).data
}
