import type { ProportionLine, RecipeType } from '@/store/records/recipe'

type Lines = readonly ProportionLine[]
export type Quantity = 'useQuantityTheory' | 'useQuantityDesign' | 'useQuantityProduction'

/** Cement and its substitutes. The server's code for cement is `smt_concrete`. */
const BINDERS = ['smt_concrete', 'smt_flyash', 'smt_powder', 'smt_slag']
const AGGREGATES_AND_WATER = ['smt_sand', 'smt_stone', 'smt_water', 'smt_recycle_water']

/** An entered design quantity, and the binder total at that time. Additives keep their share of the binder. */
interface EditedDesign {
  design: number
  binder: number
}

/** Entered quantities, by the id of the line. */
export type EditedDesigns = Readonly<Record<string, EditedDesign>>

export const isAdditive = ({ sysMaterial }: ProportionLine) => sysMaterial.type === 'smt_additive'
const isAggregateOrWater = ({ sysMaterial }: ProportionLine) => AGGREGATES_AND_WATER.includes(sysMaterial.type)

/** Returns the edits, including the design quantity that the user has entered for this line. */
export function editDesign(edits: EditedDesigns = {}, lines: Lines, index: number, design: number): EditedDesigns {
  const line = lines[index]
  return line ? { ...edits, [line.sid]: { design, binder: binderTotal(lines) } } : edits
}

/** Applies the entered quantities to the lines and recalculates the production quantities. */
export function getEditedLines(type: RecipeType, lines: Lines, edits: EditedDesigns = {}): ProportionLine[] {
  const editedLines = lines.filter(({ sid }) => edits[sid])
  const linesWithEdits = lines.map((line) => {
    const edit = edits[line.sid]
    return edit ? withDesign(line, edit.design) : line
  })
  const balancedLines = editedLines.some(isAggregateOrWater) ? balanceWater(linesWithEdits) : linesWithEdits
  const adjustsAdditives = editedLines.some((line) => !isAggregateOrWater(line) && !isAdditive(line))
  if (type === 'ptp_mortar_production' || !adjustsAdditives) return balancedLines
  // Additives of concrete keep their share of the binder.
  const [oldBinder, newBinder] = [binderTotal(lines), binderTotal(linesWithEdits)]
  return balancedLines.map((line) => {
    const { design = line.useQuantityDesign ?? 0, binder = oldBinder } = edits[line.sid] ?? {}
    return isAdditive(line) ? withDesign(line, design * (newBinder / binder)) : line
  })
}

const withDesign = (line: ProportionLine, design: number) => ({
  ...line,
  useQuantityDesign: design,
  useQuantityProduction: design,
})

/**
 * Calculates the production quantities of aggregates and water. Sand and stone are weighed moist, and the sand also
 * contains stones:
 * - The weight of sand includes its water and stones, and that of stone includes its water.
 * - This water is subtracted from the water to add. If it is more than needed, the excess is subtracted from the
 *   recycled water. If there are several lines of water or recycled water, the full amount applies to each.
 * - The stones in the sand are subtracted from the first line of stone, if it comes after the sand.
 */
function balanceWater(lines: Lines): ProportionLine[] {
  let [containedWater, stonesInSand, designWater] = [0, 0, 0]
  const firstStone = lines.find(({ sysMaterial }) => sysMaterial.type === 'smt_stone')
  const weighedLines = lines.map((line) => {
    const { useQuantityDesign: design = 0, containWater = 0, containStone = 0 } = line
    switch (line.sysMaterial.type) {
      case 'smt_sand': {
        const stones = (design * containStone) / 100
        const water = ((design + stones) * containWater) / 100
        containedWater += water
        stonesInSand += stones
        return { ...line, useQuantityProduction: design + water + stones }
      }
      case 'smt_stone': {
        const water = (design * containWater) / 100
        containedWater += water
        return { ...line, useQuantityProduction: design + water - (line === firstStone ? stonesInSand : 0) }
      }
      case 'smt_water':
        designWater += design
    }
    return line
  })

  const waterToAdd = designWater - containedWater
  return weighedLines.map((line) => {
    if (line.sysMaterial.type === 'smt_water') return { ...line, useQuantityProduction: Math.max(waterToAdd, 0) }
    if (line.sysMaterial.type !== 'smt_recycle_water') return line
    return { ...line, useQuantityProduction: (line.useQuantityDesign ?? 0) + Math.min(waterToAdd, 0) }
  })
}

/** Total quantity of cement and its substitutes. Returns 1 instead of 0, because the total is used as a divisor. */
function binderTotal(lines: Lines): number {
  return (
    totalOf(
      lines.filter(({ sysMaterial }) => BINDERS.includes(sysMaterial.type)),
      'useQuantityDesign',
    ) || 1
  )
}

/** An additive's share of the binder, in percent. */
export function dosage(line: ProportionLine, lines: Lines): number {
  return ((line.useQuantityDesign ?? 0) / binderTotal(lines)) * 100
}

export function totalOf(lines: Lines, quantity: Quantity): number {
  return lines.reduce((total, line) => total + (line[quantity] ?? 0), 0)
}
