import type { Waybill, WaybillState } from '@/store/records/waybill'
import { carLocationOf } from './carLocation'

/** One chip of the order diagram: a truck, or several that would cover each other. */
export interface TruckChip extends Waybill {
  /** Pixels from the plant's end of the road. */
  left: number
  /** How many trucks the chip stands for; 0 for a single one. */
  samePosCount: number
}

/** The road is divided into segments of this many pixels. */
const SEGMENT_WIDTH = 45
/** In pixels, including the space to the next chip. Numbers with more than five characters need the wide one. */
const [CHIP_WIDTH, WIDE_CHIP_WIDTH] = [44, 68]
const MAX_CHIPS_PER_PLACE = 3

export function getWaybillsInFactory(waybills: readonly Waybill[]): TruckChip[] {
  return groupOverflow(inState(waybills, 'ptds_waiting', 'ptds_producing'))
}

export function getWaybillsInSite(waybills: readonly Waybill[]): TruckChip[] {
  return groupOverflow(inState(waybills, 'ptds_unloading', 'ptds_delaying'))
}

/** Returns a chip for each truck. If there are more than three, the third chip stands for all others. */
function groupOverflow(waybills: readonly Waybill[]): TruckChip[] {
  const chips = waybills.map((waybill) => chipOf(waybill))
  const [overflow] = chips.slice(MAX_CHIPS_PER_PLACE - 1)
  if (!overflow || chips.length <= MAX_CHIPS_PER_PLACE) return chips
  return [...chips.slice(0, MAX_CHIPS_PER_PLACE - 1), groupChip(overflow, chips.length - MAX_CHIPS_PER_PLACE + 1)]
}

/**
 * Places the trucks of one direction by the progress of their trips. Trucks in the same segment of the road share a
 * chip, because they would cover each other. While the road is hidden, its width is 0, and all trucks are placed at the
 * plant's end.
 */
export function calculateOverlying(
  state: 'ptds_delivering' | 'ptds_returning',
  waybills: readonly Waybill[],
  road: number,
): TruckChip[] {
  const trucks = inState(waybills, state)
  if (road < SEGMENT_WIDTH) return trucks.map((waybill) => chipOf(waybill))

  const leftOf = state === 'ptds_delivering' ? leftWhenDelivering : leftWhenReturning
  const sortedChips = trucks
    .map((waybill) => ({ waybill, position: carLocationOf(waybill)?.position ?? 0 }))
    .sort((a, b) => b.position - a.position)
    .map(({ waybill, position }) => chipOf(waybill, leftOf(position, road)))

  const buckets: TruckChip[][] = []
  for (const chip of sortedChips) (buckets[Math.floor(chip.left / SEGMENT_WIDTH)] ??= []).push(chip)
  return buckets.flatMap(([first, ...others]) =>
    first && others.length ? groupChip(first, others.length + 1) : (first ?? []),
  )
}

/**
 * Moves the chips of one direction so far apart that they don't cover each other, and keeps all of them between plant
 * and site. If there is too little room, they are closer.
 */
export function spreadChips(chips: readonly TruckChip[], road: number): TruckChip[] {
  const chipWidth = chips.some(({ carNo }) => carNo.length > 5) ? WIDE_CHIP_WIDTH : CHIP_WIDTH
  const maxLeft = Math.max(road - chipWidth, 0)
  const distance = Math.min(chipWidth, maxLeft / Math.max(chips.length - 1, 1))
  const row = [...chips].sort((a, b) => a.left - b.left).map((chip) => ({ ...chip }))
  let minLeft = 0
  for (const chip of row) minLeft = (chip.left = Math.max(chip.left, minLeft)) + distance
  let maxRight = maxLeft + distance
  for (const chip of row.reverse()) maxRight = chip.left = Math.max(Math.min(chip.left, maxRight - distance), 0)
  return row.reverse()
}

// Trucks without a position between the two ends of their trip are placed where the trip starts.
function leftWhenDelivering(position: number, road: number): number {
  return position <= 0 || position >= 100 ? 0 : (position / 100) * road
}

function leftWhenReturning(position: number, road: number): number {
  const end = road - SEGMENT_WIDTH
  if (position <= 100 || position >= 200) return end
  const left = (1 - (position - 100) / 100) * road
  // Near the site, the right edge of the chip marks the position, because the chip would otherwise cover the site.
  return left > end ? left - SEGMENT_WIDTH : left
}

function inState(waybills: readonly Waybill[], ...states: WaybillState[]): Waybill[] {
  return waybills.filter(({ state }) => states.includes(state))
}

function chipOf(waybill: Waybill, left = 0): TruckChip {
  return { ...waybill, left, samePosCount: 0 }
}

function groupChip(chip: TruckChip, count: number): TruckChip {
  return { ...chip, carNo: `${count}+`, samePosCount: count }
}
