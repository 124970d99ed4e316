import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { request } from '../requests/request'
import type { RequestError } from '../requests/requestError'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

/** One setting of the tenant. The service returns no entry for settings that the tenant hasn't set. */
interface ConfigEntry {
  /** Group of settings, such as "order" or "app". */
  code: string
  key: string
  value: unknown
}

interface ConfigQuery {
  filter: { code: string[]; key: string[] }
}

interface BookingPeriod {
  name: string
  /** Seconds after midnight; an end above 86400 lies on the next day. */
  value: { start: number; end: number }
}

/** A party that can be responsible for a cancellation, with its reasons. */
interface CancelParty {
  label: string
  value: string
  children: { label: string; value: string }[]
}

const BOOKING_PERIODS = 'order-book-duration-time'

/** Periods from 6:00 to 6:00 on the next day, divided at 12:00 and 18:00. */
function defaultPeriods(): BookingPeriod[] {
  return [
    { name: '全天', value: { start: 21600, end: 108000 } },
    { name: '上午', value: { start: 21600, end: 43200 } },
    { name: '下午', value: { start: 43200, end: 64800 } },
    { name: '晚上', value: { start: 64800, end: 108000 } },
  ]
}

/** The tenant's settings. Callers provide the defaults for missing ones, except for the booking periods. */
export const useParamStore = defineStore('param', {
  state: () => ({
    /** Result of the last `fetchConfig`, from any caller. */
    configs: [] as ConfigEntry[],
    paramOrderBookDurationTime: defaultPeriods(),
    configOrderCancelReasons: null as CancelParty[] | null,
    configOrderCancelScheduleReasons: null as unknown,
  }),

  getters: {
    getConfig: (state) => state.configs,
    getParamOrderBookDurationTime: (state) => state.paramOrderBookDurationTime,
    getConfigOrderCancelReasons: (state) => state.configOrderCancelReasons ?? undefined,
    getConfigOrderCancelScheduleReasons: (state) => state.configOrderCancelScheduleReasons ?? undefined,
  },

  actions: {
    setConfig({ value }: Value<ConfigEntry[]>): void {
      this.configs = value
    },
    setParam({ value }: Value<ConfigEntry[]>): void {
      const periods = value.find(({ key }) => key === BOOKING_PERIODS)?.value
      if (Array.isArray(periods)) this.paramOrderBookDurationTime = periods.filter(({ value }) => value)
    },
    setConfigOrderCancelReasons({ value }: Value<ConfigEntry[]>): void {
      const reasons = value[0]?.value
      if (Array.isArray(reasons)) this.configOrderCancelReasons = reasons
    },
    setConfigOrderCancelScheduleReasons({ value }: Value<ConfigEntry[]>): void {
      if (value[0]) this.configOrderCancelScheduleReasons = value[0].value
    },

    /** Returns the response, because another caller's request may overwrite `configs`. */
    async fetchConfig(payload: ApiActionPayload<ConfigQuery>): Promise<ApiEnvelope<ConfigEntry[]>> {
      const reply = await requestConfig(payload, payload.data, { getDefaultResponse: emptyIfForbidden })
      this.setConfig({ value: reply.data })
      return reply
    },
    /** Loads the booking periods at sign-in. The response still matters after the first screen has opened. */
    async fetchBaseParams(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await requestConfig(payload, settingQuery('order', BOOKING_PERIODS), {
        forSession: true,
        getDefaultResponse: emptyIfForbidden,
      })
      this.setParam({ value: reply.data })
    },
    async fetchParamOrderBookDurationTime(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await requestConfig(payload, settingQuery('order', BOOKING_PERIODS), {
        getDefaultResponse: emptyIfForbidden,
      })
      this.setParam({ value: reply.data })
    },
    async fetchConfigOrderCancelReasons(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await requestConfig(payload, settingQuery('default', 'order-cancel-reasons'))
      this.setConfigOrderCancelReasons({ value: reply.data })
    },
    async fetchConfigOrderCancelScheduleReasons(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await requestConfig(payload, settingQuery('default', 'order-cancel-schedule-reasons'))
      this.setConfigOrderCancelScheduleReasons({ value: reply.data })
    },
  },
})

function settingQuery(code: string, key: string): ConfigQuery {
  return { filter: { code: [code], key: [key] } }
}

/** Returns no settings if the user may not read them, so that the built-in defaults apply. */
function emptyIfForbidden({ isForbidden }: RequestError): ApiEnvelope<ConfigEntry[]> | undefined {
  return isForbidden ? { data: [] } : undefined
}

function requestConfig(
  payload: ApiActionPayload,
  data: ConfigQuery | undefined,
  options: { forSession?: true; getDefaultResponse?: typeof emptyIfForbidden } = {},
): Promise<ApiEnvelope<ConfigEntry[]>> {
  const url = ApiEndpoints.CONFIG_URL
  return request<ConfigEntry[]>(payload, { url, prefix: 'config:', data, expects: 'rows', ...options })
}
