import type { ProportionLine, RecipeType } from '@/store/records/recipe'
import { keepTwoDecimal } from '@/util/values'
import { dosage, isAdditive, type Quantity } from './recipe'

interface RecipeColumn {
  title: string
  text: (line: ProportionLine, lines: readonly ProportionLine[]) => string | number | undefined
  /** Quantity whose total is shown below the column. */
  total?: Quantity
  editable?: true
}

const name: RecipeColumn = { title: '原料名称', text: ({ sysMaterial }) => sysMaterial.name }
const theory: RecipeColumn = {
  title: '理论用量',
  text: (line) => line.useQuantityTheory,
  total: 'useQuantityTheory',
}
const design: RecipeColumn = {
  title: '设计用量',
  text: (line) => keepTwoDecimal(line.useQuantityDesign ?? 0),
  total: 'useQuantityDesign',
  editable: true,
}
const production: RecipeColumn = {
  title: '生产用量',
  text: (line) => keepTwoDecimal(line.useQuantityProduction ?? 0),
  total: 'useQuantityProduction',
}
const water: RecipeColumn = { title: '含水%', text: (line) => line.containWater }

/** The columns after the first one, which has the material type. */
export const RECIPE_COLUMNS: Readonly<Record<RecipeType, readonly RecipeColumn[]>> = {
  ptp_concrete_production: [
    name,
    theory,
    design,
    { title: '调整用量', text: (line) => line.useQuantityAdjustment },
    production,
    { title: '掺量值', text: (line, lines) => (isAdditive(line) ? keepTwoDecimal(dosage(line, lines)) : '') },
    water,
    { title: '含石%', text: (line) => line.containStone },
  ],
  ptp_mortar_production: [name, theory, design, production, water],
}
