import { navigation } from '@/app/navigation'
import { useCarStore } from '@/store/modules/car'
import { useDriverStore } from '@/store/modules/driver'
import { useLoginStore } from '@/store/modules/login'
import { notify } from '@/store/notify'

/** Opens the driver's truck, or the list of their trucks if they have several. */
export async function openMyCar(): Promise<void> {
  const { carIDs, isBound } = await findCars()
  const [carID] = carIDs
  if (!carID) return notify('当前未绑定车辆')
  if (carIDs.length > 1) return navigation.openRoute('mycars')
  useDriverStore().setMyCarInfo({ carID, boundFlag: isBound })
  navigation.openRoute('mycarinfo')
}

/** Finds the trucks bound to the driver. If there are fewer than two, adds those that the driver currently drives. */
async function findCars(): Promise<{ carIDs: string[]; isBound: boolean }> {
  const id = useLoginStore().getUserId
  const bound = await useDriverStore().fetchDriverBoundMixers({ id })
  const cars = [...bound.data]
  if (cars.length < 2) {
    const data = { sort: '-createTime', limit: -1, filter: { driverID: id } }
    cars.push(...(await useCarStore().fetchAllMixerCars({ data })).data)
  }
  return { carIDs: [...new Set(cars.map(({ carID }) => carID))], isBound: bound.data.length > 0 }
}
