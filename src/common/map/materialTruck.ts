import { withLoadingOverlay } from '../page/withLoadingOverlay'
import { getCurrentPosition } from '@/platform/position'
import { useMaterialdriverStore } from '@/store/modules/materialdriver'
import { Abandoned, captureContext } from '@/store/requests/context'
import { ignoreFailure } from '@/store/requests/requestError'
import type { Coordinates } from '@/util/coordinates'

export interface TruckPosition extends Coordinates<number> {
  /** In km/h. */
  speed: number
}

/**
 * Returns the position of the truck's GPS device, or else of the driver's phone; undefined if neither has one. Shows
 * `loadingLabel` while the phone determines its position. Like a request for data, rejects with `Abandoned` if the user
 * leaves the screen meanwhile.
 */
export async function getTruckPosition(plateNumber: string, loadingLabel?: string): Promise<TruckPosition | undefined> {
  const isOnScreen = captureContext({ ofScreen: true })
  const truck = await getDevicePosition(plateNumber)
  if (truck) return truck
  const phone = await (loadingLabel ? withLoadingOverlay(loadingLabel, getCurrentPosition) : getCurrentPosition())
  if (!isOnScreen()) throw new Abandoned()
  // All plants are east of Greenwich, so a negative longitude is an error of the phone.
  return phone ? { longitude: Math.abs(phone.longitude), latitude: phone.latitude, speed: 0 } : undefined
}

async function getDevicePosition(carPlateNumber: string): Promise<TruckPosition | undefined> {
  const { fetchMaterialCarLocation } = useMaterialdriverStore()
  const location = await fetchMaterialCarLocation({ carPlateNumber, isShowTips: false }).catch(ignoreFailure)
  const { lon, lat, vec1 = 0 } = location ?? {}
  return lon && lat ? { longitude: lon, latitude: lat, speed: vec1 } : undefined
}
