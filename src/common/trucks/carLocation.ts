import type { Waybill } from '@/store/records/waybill'

/** A truck's last known position on its trip. */
export interface CarLocation {
  /** 0 to 100 on the way to the site, 100 to 200 on the way back. */
  position?: number
  /** Unix seconds. */
  dateTime?: number
}

/** Returns undefined if the truck has no position, or an invalid one. */
export function carLocationOf({ taskDetailCompute }: Pick<Waybill, 'taskDetailCompute'>): CarLocation | undefined {
  try {
    return JSON.parse(taskDetailCompute?.carLocation || 'null') ?? undefined
  } catch {
    return undefined
  }
}
