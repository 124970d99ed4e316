import type { Order, OrderPumpType } from '@/store/records/order'
import type { UnloadingBody } from '@/store/records/waybill'

export interface PumpChoice {
  code: string
  /** Empty for "to be decided". */
  sid: string
  type?: OrderPumpType
  pumpmen: PumpmanChoice[]
}

export interface PumpmanChoice {
  name: string
  sid: string
}

/** Positions in the lists of pumps and of the chosen pump's crew, because two people may share a name. */
export interface PumpSelection {
  pump: number | null
  pumpman: number | null
}

const UNDECIDED = '待定'

/** Returns an order's pumps with their crews. Both lists begin with "to be decided", unless the order has no pumps. */
export function pumpChoices({ prdTaskPumpDetail }: Pick<Order, 'prdTaskPumpDetail'>): PumpChoice[] {
  if (!prdTaskPumpDetail?.length) return []
  const undecided = { name: UNDECIDED, sid: '' }
  const pumps = prdTaskPumpDetail.flatMap(({ type, pumpCar, prdPumpTask }): PumpChoice[] => {
    // A requested pump has no truck until one is assigned.
    if (!pumpCar?.code) return []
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
  return [{ code: UNDECIDED, sid: '', pumpmen: [undecided] }, ...pumps]
}

/**
 * Returns the positions of a waybill's pump and pumpman. If the pump is unknown or no pumpman is named, selects "to be
 * decided". If the pumpman is not in the pump's crew, selects no pumpman.
 */
export function preselect(pumps: readonly PumpChoice[], pumpCarNo = '', pumpmanName = ''): PumpSelection {
  if (!pumps.length) return { pump: null, pumpman: null }
  const pump = Math.max(pumpCarNo ? pumps.findIndex(({ code }) => code === pumpCarNo) : 0, 0)
  const pumpman = pumpmanName ? (pumps[pump]?.pumpmen.findIndex(({ name }) => name === pumpmanName) ?? -1) : 0
  return { pump, pumpman: pumpman < 0 ? null : pumpman }
}

/** Whether the pump has a crew. Pumps that the customer provides don't. */
export function hasCrew({ type }: Pick<PumpChoice, 'type'>): boolean {
  return type === 'ptpt_fixed' || type === 'ptpt_car'
}

export function unloadingBody(pumps: readonly PumpChoice[], { pump, pumpman }: PumpSelection): UnloadingBody {
  const chosen = pump === null ? undefined : pumps[pump]
  if (!chosen) return {}
  const crewman = pumpman === null ? undefined : chosen.pumpmen[pumpman]
  return { pumpCarID: chosen.sid, ...(crewman && { pumpmanID: crewman.sid }) }
}
