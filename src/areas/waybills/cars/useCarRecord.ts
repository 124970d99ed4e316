import { navigation } from '@/app/navigation'
import { useRecord, type ShownRecord } from '@/common/record/useRecord'
import { useCarStore } from '@/store/modules/car'
import type { MixerCar } from '@/store/records/car'

interface CarRecord {
  record: ShownRecord<{ car: MixerCar }>
  /** Shows the truck on a map. */
  locate: () => void
  /** Opens the messages about the truck. */
  showHistory: () => void
}

/** Loads a mixer truck, and returns actions that open its map and its messages. */
export function useCarRecord(carID: string | null | undefined): CarRecord {
  const cars = useCarStore()
  const record = useRecord({
    load: () => cars.fetchCarInfo({ id: carID ?? '' }),
    current() {
      const car = cars.getCarInfo
      return carID && car.carID === carID ? { car: car as MixerCar } : undefined
    },
  })

  /** Selects the truck in the store first, because the next page reads it from there. */
  const withSelectedCar = (openScreen: () => void) => () => {
    useCarStore().setCarOID({ value: carID ?? null })
    openScreen()
  }

  return {
    record,
    locate: withSelectedCar(() => navigation.openRoute('mapcar')),
    showHistory: withSelectedCar(() => navigation.openRoute('historymsg', { nowpage: 'carinfo' })),
  }
}
