import type { ProportionLine, RecipeType } from '@/store/records/recipe'

type Lines = readonly ProportionLine[]
export type Quantity = 'useQuantityTheory' | 'useQuantityDesign' | 'useQuantityProduction'

const BINDERS = ['smt_concrete', 'smt_flyash', 'smt_powder', 'smt_slag']
const BALANCED = ['smt_sand', 'smt_stone', 'smt_water', 'smt_recycle_water']

/** An entered design quantity, and the binder total at that time. Additives keep their share of the binder. */
interface EditedDesign {
  design: number
  binder: number
}

/** Entered quantities, by the id of their line. */
export type EditedDesigns = Readonly<Record<string, EditedDesign>>

export const isAdditive = ({ sysMaterial }: ProportionLine) => sysMaterial.type === 'smt_additive'
const isBalanced = ({ sysMaterial }: ProportionLine) => BALANCED.includes(sysMaterial.type)

/** Adds the quantity that was entered into the line at the index `at`. */
export function editDesign(typed: EditedDesigns = {}, lines: Lines, at: number, design: number): EditedDesigns {
  const line = lines[at]
  return line ? { ...typed, [line.sid]: { design, binder: binderTotal(lines) } } : typed
}

/** Applies the entered quantities to the lines and recalculates the production quantities. */
export function getEditedLines(type: RecipeType, lines: Lines, typed: EditedDesigns = {}): ProportionLine[] {
  const touched = lines.filter(({ sid }) => typed[sid])
  const designed = lines.map((line) => {
    const own = typed[line.sid]
    return own ? withDesign(line, own.design) : line
  })
  const weighed = touched.some(isBalanced) ? balance(designed) : designed
  const movesAdditives = touched.some((line) => !isBalanced(line) && !isAdditive(line))
  if (type === 'ptp_mortar_production' || !movesAdditives) return weighed
  // Additives of concrete keep their share of the binder.
  const [before, now] = [binderTotal(lines), binderTotal(designed)]
  return weighed.map((line) => {
    const { design = line.useQuantityDesign ?? 0, binder = before } = typed[line.sid] ?? {}
    return isAdditive(line) ? withDesign(line, design * (now / binder)) : line
  })
}

const withDesign = (line: ProportionLine, design: number) => ({
  ...line,
  useQuantityDesign: design,
  useQuantityProduction: design,
})

/**
 * The plant weighs sand and stone including the water and stones in them. That water is subtracted from the water to
 * add, and the stones in the sand are subtracted from the first stone listed after it.
 */
function balance(lines: Lines): ProportionLine[] {
  let [freeWater, stonesInSand, designWater] = [0, 0, 0]
  const firstStone = lines.find(({ sysMaterial }) => sysMaterial.type === 'smt_stone')
  const weighed = lines.map((line) => {
    const { useQuantityDesign: design = 0, containWater = 0, containStone = 0 } = line
    switch (line.sysMaterial.type) {
      case 'smt_sand': {
        const stones = (design * containStone) / 100
        const water = ((design + stones) * containWater) / 100
        freeWater += water
        stonesInSand += stones
        return { ...line, useQuantityProduction: design + water + stones }
      }
      case 'smt_stone': {
        const water = (design * containWater) / 100
        freeWater += water
        return { ...line, useQuantityProduction: design + water - (line === firstStone ? stonesInSand : 0) }
      }
      case 'smt_water':
        designWater += design
    }
    return line
  })

  const missing = designWater - freeWater
  return weighed.map((line) => {
    if (line.sysMaterial.type === 'smt_water') return { ...line, useQuantityProduction: Math.max(missing, 0) }
    if (line.sysMaterial.type !== 'smt_recycle_water') return line
    return { ...line, useQuantityProduction: (line.useQuantityDesign ?? 0) + Math.min(missing, 0) }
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
