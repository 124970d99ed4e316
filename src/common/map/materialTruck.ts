import { withLoadingOverlay } from '../page/withLoadingOverlay'
import { getCurrentPosition } from '@/platform/position'
import { useMaterialdriverStore } from '@/store/modules/materialdriver'
import { ignoreFailure } from '@/store/requests/requestError'
import type { Coordinates } from '@/util/coordinates'

export interface TruckPlace extends Coordinates<number> {
  /** Kilometres an hour. */
  speed: number
}

/** Returns the position of the truck's GPS device, or else of the driver's phone; undefined if neither has one. */
export async function getTruckPosition(plateNumber: string, waiting?: string): Promise<TruckPlace | undefined> {
  const truck = await readDevice(plateNumber)
  if (truck) return truck
  const phone = await (waiting ? withLoadingOverlay(waiting, getCurrentPosition) : getCurrentPosition())
  return phone ? { longitude: Math.abs(phone.longitude), latitude: phone.latitude, speed: 0 } : undefined
}

async function readDevice(carPlateNumber: string): Promise<TruckPlace | undefined> {
  const { fetchMaterialCarLocation } = useMaterialdriverStore()
  const found = await fetchMaterialCarLocation({ carPlateNumber, isShowTips: false }).catch(ignoreFailure)
  const { lon, lat, vec1 = 0 } = found ?? {}
  return lon && lat ? { longitude: lon, latitude: lat, speed: vec1 } : undefined
}
