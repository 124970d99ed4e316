import { navigation } from '@/app/navigation'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useCarStore } from '@/store/modules/car'
import type { MixerCar } from '@/store/records/car'

interface CarRecord {
  record: ShownRecord<{ car: MixerCar }>
  /** Shows on a map where the truck is. */
  locate: () => void
  /** Opens the messages about the truck. */
  showHistory: () => void
}

/** A mixer truck, and the ways to its map and its messages. */
export function useCarRecord(carID: string | null | undefined): CarRecord {
  const cars = useCarStore()
  const record = useRecord({
    load: () => cars.fetchCarInfo({ id: carID ?? '' }),
    held() {
      const car = cars.getCarInfo
      return carID && car.carID === carID ? { car: car as MixerCar } : undefined
    },
  })

  /** Makes the truck the store's current one first, because the next page works on that. */
  const chosen = (open: () => void) => () => {
    useCarStore().setCarOID({ value: carID ?? null })
    open()
  }

  return {
    record,
    locate: chosen(() => navigation.openRoute('mapcar')),
    showHistory: chosen(() => navigation.openRoute('historymsg', { nowpage: 'carinfo' })),
  }
}
