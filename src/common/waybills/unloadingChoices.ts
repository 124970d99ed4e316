import type { Order, OrderPumpType } from '@/store/records/order'
import type { UnloadingBody } from '@/store/records/waybill'

export interface PumpChoice {
  code: string
  /** Empty while it is to be decided. */
  sid: string
  type?: OrderPumpType
  pumpmen: PumpmanChoice[]
}

export interface PumpmanChoice {
  name: string
  sid: string
}

/** Places in the lists of pumps and of the chosen pump's crew: two people may have one name. */
export interface Unloading {
  pump: number | null
  pumpman: number | null
}

const UNDECIDED = '待定'

/** The pumps of an order with their crews, each list begun by "to be decided"; none for an order without pumps. */
export function pumpChoices({ prdTaskPumpDetail }: Pick<Order, 'prdTaskPumpDetail'>): PumpChoice[] {
  const undecided = { name: UNDECIDED, sid: '' }
  const pumps = (prdTaskPumpDetail ?? []).flatMap(({ type, pumpCar, prdPumpTask }): PumpChoice[] => {
    // A pump that is asked for has no truck until one is assigned.
    if (!pumpCar) return []
    const crew = (prdPumpTask?.prdPumpTaskPumpman ?? []).flatMap(({ pumpmanUser }) => pumpmanUser ?? [])
    return [
      {
        code: pumpCar.code,
        sid: pumpCar.sid,
        type,
        pumpmen: [undecided, ...crew.map(({ name, sid = '' }) => ({ name, sid }))],
      },
    ]
  })
  return pumps.length ? [{ code: UNDECIDED, sid: '', pumpmen: [undecided] }, ...pumps] : []
}

/** The pump and pumpman of these names, as far as they are among the choices. */
export function preselect(pumps: readonly PumpChoice[], pumpCarNo = '', pumpmanName = ''): Unloading {
  if (!pumps.length) return { pump: null, pumpman: null }
  const pump = Math.max(pumpCarNo ? pumps.findIndex(({ code }) => code === pumpCarNo) : 0, 0)
  const pumpman = pumpmanName ? (pumps[pump]?.pumpmen.findIndex(({ name }) => name === pumpmanName) ?? -1) : 0
  return { pump, pumpman: pumpman < 0 ? null : pumpman }
}

/** The plant sends people with its own pumps only. */
export function hasCrew({ type }: Pick<PumpChoice, 'type'>): boolean {
  return type === 'ptpt_fixed' || type === 'ptpt_car'
}

export function unloadingBody(pumps: readonly PumpChoice[], { pump, pumpman }: Unloading): UnloadingBody {
  const chosen = pump === null ? undefined : pumps[pump]
  if (!chosen) return {}
  const crewman = pumpman === null ? undefined : chosen.pumpmen[pumpman]
  return { pumpCarID: chosen.sid, ...(crewman && { pumpmanID: crewman.sid }) }
}
