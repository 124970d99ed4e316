import { defineStore } from 'pinia'
import { letterAt } from '@/util/values'
import { ApiEndpoints } from '@/config/endpoints'
import type { Coordinates } from '@/util/coordinates'
import { request } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope } from '../types'

/** Start or end of a route. The radius is in metres. */
interface RouteArea extends Coordinates {
  radius?: number
}

interface RoutePoint extends Coordinates {
  /** A capital letter. */
  name: string
}

interface GpsRoute extends Coordinates {
  src: RouteArea
  dest: RouteArea
  navRoutes: RoutePoint[]
  isPump?: boolean
  /** The truck is on its way back to the plant. */
  isReturning?: boolean
}

type ConversionReply = ApiEnvelope<{ locations: string }> & { status?: string }

interface ConversionQuery {
  /** Points in the form "longitude,latitude", separated by "|". */
  locations: string
  source: string
  target: string
}

/** Fills the state until a route is set. */
const SAMPLE = { latitude: 30, longitude: 120 }
const NO_POSITION = { latitude: '', longitude: '' }

/** The points of a route, and their conversion to other coordinate systems. */
export const useLocationStore = defineStore('location', {
  state: () => ({
    gps: { ...SAMPLE, ...sampleRoute(), isPump: false } as GpsRoute,
    resultGPS: { data: { locations: '', ...sampleRoute(), status: '' } },
  }),

  getters: {
    getGPS: (state) => state.gps,
    getGPSNavRoutes: (state) => state.gps.navRoutes,
    getResultGPS: (state) => state.resultGPS.data,
  },

  actions: {
    setGPS({ latitude, longitude, src, dest, navRoutes, isPump = false, isReturning = false }: GpsRoute): void {
      this.gps = {
        latitude,
        longitude,
        src: { ...src },
        dest: { ...dest },
        navRoutes: [...navRoutes],
        isPump,
        isReturning,
      }
    },

    /** The service returns the points in the order of the request: start, end, then the points of the route. */
    setResultGPS({ data: { locations }, status = '' }: ConversionReply): void {
      const [src = NO_POSITION, dest = NO_POSITION, ...route] = locations.split('|').map(parsePoint)
      this.resultGPS.data = { locations, src, dest, navRoutes: toNamedPoints(route), status }
    },
    async convertCoordinate(payload: ApiActionPayload<ConversionQuery>): Promise<ConversionReply> {
      const reply: ConversionReply = await request<{ locations: string }>(payload, {
        url: ApiEndpoints.COORDINATE_CONVERT_URL,
        prefix: 'location:',
        expects: 'record',
      })
      this.setResultGPS(reply)
      return reply
    },
  },
})

function sampleRoute(): Pick<GpsRoute, 'src' | 'dest' | 'navRoutes'> {
  return { src: { ...SAMPLE }, dest: { ...SAMPLE }, navRoutes: toNamedPoints([SAMPLE, SAMPLE, SAMPLE]) }
}

function toNamedPoints(points: Coordinates[]): RoutePoint[] {
  return points.map((point, index) => ({ name: letterAt(index), ...point }))
}

function parsePoint(text: string): Coordinates<string> {
  const [longitude = '', latitude = ''] = text.split(',')
  return { longitude, latitude }
}
