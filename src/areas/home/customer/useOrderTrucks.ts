import { computed, onScopeDispose, shallowRef, watch, type ComputedRef } from 'vue'
import { toMapTruck } from '@/common/map/toMapTruck'
import type { MapTruck } from '@/common/map/truckMarkers'
import { useCarStore } from '@/store/modules/car'
import type { CarState, GnssPosition } from '@/store/records/car'
import type { Waybill } from '@/store/records/waybill'
import type { Point } from '@/util/coordinates'
import { DebugLog } from '@/util/debugLog'

/** A truck's last known data. Without a position, its state tells whether it is at the plant or at the site. */
type TruckData = Partial<GnssPosition>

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
  selected: () => Waybill | undefined,
  routeEnds: () => RouteEnds,
): ComputedRef<MapTruck[]> {
  const cars = useCarStore()
  const trucks = shallowRef<Readonly<Record<string, TruckData>>>({})
  /** Number of the current round of requests. Earlier rounds stop. */
  let round = 0
  onScopeDispose(() => (round += 1))

  async function loadPosition({ carID: id }: Waybill, startRound: number): Promise<void> {
    const position = await cars.fetchCarLocationForCustomer({ id, data: { coordsys: 'GCJ02' } })
    const truck = position ?? withoutPosition((await cars.readMixerCar({ id })).data)
    if (startRound === round) trucks.value = { ...trucks.value, [id]: truck }
  }

  /**
   * Loads the positions one after the other, until a newer round starts or the user leaves the screen. Parallel calls
   * share the iterator `remaining`, so each position is loaded once.
   */
  async function loadPositions(remaining: Iterable<Waybill>, startRound: number): Promise<void> {
    for (const waybill of remaining) {
      if (startRound !== round) return
      await loadPosition(waybill, startRound).catch(DebugLog.log)
    }
  }

  watch(
    [waybills, selected],
    ([list]) => {
      round += 1
      const remaining = list.values()
      for (let i = 0; i < MAX_PARALLEL_REQUESTS; i += 1) void loadPositions(remaining, round)
    },
    { immediate: true },
  )

  return computed(() =>
    waybills().flatMap(({ carID, carNo }) => {
      const truck = trucks.value[carID]
      const position = truck && getMapPosition(truck, routeEnds())
      return position
        ? { ...toMapTruck({ ...truck, lon: position[0], lat: position[1] }), id: carID, label: carNo }
        : []
    }),
  )
}

function withoutPosition({ state, direction }: TruckData): TruckData {
  return { state, direction }
}

function getMapPosition({ lon, lat, state }: TruckData, { plant, site }: RouteEnds): Point | undefined {
  if (lon !== undefined && lat !== undefined) return [lon, lat]
  return AT_SITE.includes(state as CarState) ? site : plant
}
