import type { PlantProportions, ProportionLine } from '@/store/records/recipe'
import { keepTwoDecimal } from '@/util/values'
import { totalOf } from './recipe'

/** Allowed deviation of the production total from the theoretical total, as a fraction. 0 disables the check. */
export const TOLERANCES = {
  s_mortar_error_value: 0.02,
  s_concrete_error_value: 0.02,
  /** Whether mortar is checked at all; 0 means no. */
  s_mortar_limit: 1,
}
type Tolerances = typeof TOLERANCES

/** Overrides the default tolerances with the laboratory's settings. Text that is not a number counts as 0. */
export function parseTolerances(settings: readonly { code: string; content: string }[]): Tolerances {
  const customized = settings.map(({ code, content }) => [code, Number.parseFloat(content) || 0] as const)
  return { ...TOLERANCES, ...Object.fromEntries(customized) }
}

/** Returns an error message if the mix designs of a mixing line deviate too far to be saved. */
export function getDeviationError(mixingLine: PlantProportions, tolerances: Tolerances): string | undefined {
  const { s_concrete_error_value: concrete, s_mortar_error_value: mortar, s_mortar_limit: checksMortar } = tolerances
  const errorMessage = (name: string, tolerance: number) =>
    `${name}配比误差超过${keepTwoDecimal(tolerance * 100)}%，请重新调整`

  if (exceedsTolerance(mixingLine.ptp_concrete_production?.data, concrete)) return errorMessage('混凝土', concrete)
  const { ptp_mortar_production: mortarRecipe } = mixingLine
  return mortarRecipe && checksMortar && exceedsTolerance(mortarRecipe.data, mortar)
    ? errorMessage('砂浆', mortar)
    : undefined
}

/** Returns true for a mix design without theoretical quantities, unless the check is disabled. */
function exceedsTolerance(lines: readonly ProportionLine[] = [], tolerance: number): boolean {
  const theoryTotal = totalOf(lines, 'useQuantityTheory')
  const deviation = theoryTotal ? Math.abs(totalOf(lines, 'useQuantityProduction') / theoryTotal - 1) : Infinity
  return tolerance !== 0 && deviation > tolerance + ROUNDING_ERROR
}

const ROUNDING_ERROR = 1e-9
