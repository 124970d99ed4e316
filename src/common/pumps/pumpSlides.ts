import { ORDER_PUMP_TYPE_NAMES } from '@/config/vocabulary/pumpTasks'
import type { Order, OrderPumpDetail } from '@/store/records/order'
import type { Contact } from '../sheets/contacts'

interface PumpSlide {
  /** Code of the pump car, empty until one is assigned. */
  pumpNo: string
  pumpType: string
  /** The names of the pumpmen, each followed by a semicolon. */
  pumpmenName: string
  pumpmenInfo: Contact[]
  pump: OrderPumpDetail
}

/**
 * Returns a slide for each pump of an order. If `pumpInfo` contains codes of pump cars, separated by semicolons, returns
 * only the slides of these cars.
 */
export function pumpSlides(order: Pick<Order, 'prdTaskPumpDetail'>, pumpInfo = ''): PumpSlide[] {
  const slides = (order.prdTaskPumpDetail ?? []).map(toSlide)
  const pumpCodes = pumpInfo.split(';')
  return pumpInfo ? slides.filter(({ pumpNo }) => pumpCodes.includes(pumpNo)) : slides
}

function toSlide(pump: OrderPumpDetail): PumpSlide {
  const pumpmen = (pump.prdPumpTask?.prdPumpTaskPumpman ?? []).flatMap(({ pumpmanUser }) => pumpmanUser ?? [])
  return {
    pumpNo: pump.pumpCar?.code ?? '',
    pumpType: ORDER_PUMP_TYPE_NAMES[pump.type],
    pumpmenName: pumpmen.map(({ name }) => name && `${name};`).join(''),
    pumpmenInfo: pumpmen.map(({ name, mobileNo }) => ({ name, mobileNo, role: '泵工' })),
    pump,
  }
}
