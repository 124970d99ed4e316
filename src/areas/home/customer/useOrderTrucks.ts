import { computed, onScopeDispose, shallowRef, watch, type ComputedRef } from 'vue'
import { toMapTruck } from '@/common/map/toMapTruck'
import type { MapTruck } from '@/common/map/truckMarkers'
import { useCarStore } from '@/store/modules/car'
import type { CarState, GnssPosition } from '@/store/records/car'
import type { Waybill } from '@/store/records/waybill'
import type { Point } from '@/util/coordinates'
import { DebugLog } from '@/util/debugLog'

/** A truck's last known data. Without a position, its state tells whether it is at the plant or at the site. */
type TruckPosition = Partial<GnssPosition>

interface RouteEnds {
  plant?: Point
  site?: Point
}

/**
 * A site may have sixty trucks. Without HTTP/2, browsers send only six requests at a time to a server, and the next
 * screen needs some of these.
 */
const MAX_PARALLEL_REQUESTS = 4

const AT_SITE: readonly (CarState | undefined)[] = ['scst_unloading', 'scst_waiting']

/** The trucks of an order for the map. Reloads their positions when the waybills or the selected waybill change. */
export function useOrderTrucks(
  waybills: () => readonly Waybill[],
  chosen: () => Waybill | undefined,
  ends: () => RouteEnds,
): ComputedRef<MapTruck[]> {
  const cars = useCarStore()
  const seen = shallowRef<Readonly<Record<string, TruckPosition>>>({})
  let round = 0
  onScopeDispose(() => (round += 1))

  async function loadPosition({ carID: id }: Waybill, mine: number): Promise<void> {
    const position = await cars.fetchCarLocationForCustomer({ id, data: { coordsys: 'GCJ02' } })
    const sighting = position ?? withoutPosition((await cars.readMixerCar({ id })).data)
    if (mine === round) seen.value = { ...seen.value, [id]: sighting }
  }

  /** Loads the positions one after the other, until a newer round starts or the user leaves the screen. */
  async function loadPositions(rest: Iterable<Waybill>, mine: number): Promise<void> {
    for (const waybill of rest) {
      if (mine !== round) return
      await loadPosition(waybill, mine).catch(DebugLog.log)
    }
  }

  watch(
    [waybills, chosen],
    ([list]) => {
      round += 1
      const rest = list.values()
      for (let times = 0; times < MAX_PARALLEL_REQUESTS; times += 1) void loadPositions(rest, round)
    },
    { immediate: true },
  )

  return computed(() =>
    waybills().flatMap(({ carID, carNo }) => {
      const sighting = seen.value[carID]
      const position = sighting && placeOf(sighting, ends())
      return position
        ? { ...toMapTruck({ ...sighting, lon: position[0], lat: position[1] }), id: carID, label: carNo }
        : []
    }),
  )
}

function withoutPosition({ state, direction }: TruckPosition): TruckPosition {
  return { state, direction }
}

function placeOf({ lon, lat, state }: TruckPosition, { plant, site }: RouteEnds): Point | undefined {
  if (lon !== undefined && lat !== undefined) return [lon, lat]
  return AT_SITE.includes(state as CarState) ? site : plant
}
