import type {
  BatchAnalysis,
  BatchStatistics,
  GravelSizeInfo,
  LearingPicRecord,
  ScreenInfo,
  ScreenLimit,
  ScreenResult,
  StoneDistribution,
  StoneGradation,
} from '@/store/records/aggregate'

/** Combined results of all pictures of a sample. The service calls a mass `quality`. Masses are in milligrams. */
export interface SampleResults {
  /** Undefined for old samples without stored totals. */
  totals?: Pick<BatchStatistics, 'stoneType' | 'flakinessRate' | 'cycleRate' | 'superParticleSize'>
  totalQty: number
  totalQuality: number
  gradation: readonly StoneGradation[]
  distribution: readonly StoneDistribution[]
  /** Mass of each size in the distribution, in grams. */
  grams: readonly number[]
  /** Sieves from the largest mesh to the smallest. */
  sieves: readonly ScreenResult[]
}

/** Minimum `totalQuality` of a sample. With less, the results are not reliable. */
export const MIN_SAMPLE_MASS_MG = 5_000_000

/** Masses on sieves in milligrams, by mesh size. */
export type SieveMasses = Readonly<Record<string, number>>

/** Returns the results after a picture was added or removed, with the masses that the user has weighed. */
export function resultsOf({ data = {} }: GravelSizeInfo, weighed: SieveMasses = {}): SampleResults {
  const { screenResultAll = [] } = data
  const sieves = screenResultAll.map(({ pore, gradQuality, rateStr }) => ({
    pore,
    screen: gradQuality,
    screenRate: rateStr,
    fitRate: rateStr,
    error: 0,
  }))
  return resultsOfAnalysis(data, changeMasses(sieves.reverse(), weighed))
}

/** Combines the service's analysis of a sample with its sieves, the largest mesh first. */
export function resultsOfAnalysis(analysis: BatchAnalysis, sieves: readonly ScreenResult[]): SampleResults {
  const { aggregateResultAll, stoneGradationAll: gradation = [], stoneDistributeAll: distribution = [] } = analysis
  const { totalQty = 0, totalQuality = 0, ...totals } = aggregateResultAll ?? {}
  return {
    totals,
    totalQty,
    totalQuality,
    gradation,
    distribution,
    grams: distribution.map(({ quality = 0 }) => Math.trunc(quality / 1000)),
    sieves,
  }
}

/** Mesh sizes of the sieves for old samples in millimetres, in the order of their size ranges. */
const OLD_SAMPLE_PORES = ['0', '2.36', '4.75', '9.5', '16', '19', '26.5', '31.5', '37.5']

/**
 * Sums up the pictures of an old sample, because the service has not analyzed it as a whole. The first picture has all
 * sizes.
 */
export function resultsOfOldSample(pictures: readonly LearingPicRecord[], statistics?: BatchStatistics): SampleResults {
  const [firstPicture] = pictures
  const totalQuality = sum(pictures, ({ data }) => data?.aggregateResult?.totalQuality)

  const gradation = (firstPicture?.data?.stoneGradation ?? []).map(({ sizeRange }) => {
    const rows = pictures.flatMap(({ data }) => data?.stoneGradation?.find((row) => row.sizeRange === sizeRange) ?? [])
    const quality = sum(rows, ({ quality }) => quality)
    return {
      sizeRange,
      qty: sum(rows, ({ qty }) => parseInt(String(qty ?? 0), 10)),
      quality,
      qualityRate: formatShare(quality, totalQuality),
    }
  })
  const distribution = (firstPicture?.data?.stoneDistribute ?? []).map(({ size }, index) => {
    const bins = pictures.flatMap(({ data }) => data?.stoneDistribute?.[index] ?? [])
    return {
      size,
      qty: sum(bins, ({ qty = 0 }) => Number(qty)),
      quality: sum(bins, ({ quality }) => quality),
      flakinessQty: sum(bins, ({ flakinessQty }) => flakinessQty),
    }
  })
  const sieves = gradation.map(({ quality: screen }, index) => {
    const retained = sum(gradation.slice(index), ({ quality }) => quality)
    const rate = formatShare(retained, totalQuality).replace('%', '')
    return { pore: OLD_SAMPLE_PORES[index] ?? '', screen, screenRate: rate, fitRate: rate, error: 0 }
  })
  return {
    totals: statistics,
    totalQty: sum(distribution, ({ qty }) => qty),
    totalQuality,
    gradation,
    distribution,
    grams: distribution.map(({ quality }) => Math.round(quality / 10) / 100),
    sieves: statistics?.screenResult ?? sieves.reverse(),
  }
}

/** Returns the size ranges of an old picture with their shares, which the service has not stored. */
export function gradationOfOldPicture({ data }: LearingPicRecord): StoneGradation[] {
  const { aggregateResult, stoneGradation = [] } = data ?? {}
  const totalQuality = aggregateResult?.totalQuality ?? 0
  return stoneGradation.map((row) => ({ ...row, qualityRate: formatShare(row.quality ?? 0, totalQuality) }))
}

function formatShare(mass: number, total: number): string {
  return total ? `${((mass / total) * 100).toFixed(2)}%` : '0'
}

/** Changes the masses on some sieves and recalculates the shares of all sieves. */
export function changeMasses(sieves: readonly ScreenResult[], newMasses: SieveMasses): readonly ScreenResult[] {
  if (!Object.keys(newMasses).length) return sieves
  const masses = sieves.map(({ pore, screen }) => newMasses[pore] ?? screen)
  const total = sum(masses, (mass) => mass)
  return sieves.map((sieve, index) => {
    const retained = sum(masses.slice(0, index + 1), (mass) => mass)
    const screenRate = total ? `${((retained / total) * 100).toFixed(2)}%` : 0
    return {
      ...sieve,
      screen: masses[index] ?? 0,
      screenRate,
      error: parsePercent(screenRate) - parsePercent(sieve.fitRate),
    }
  })
}

/** Returns the number in a percentage such as "18.18%", or 0 if there is none. */
export function parsePercent(rate: string | number | undefined): number {
  return parseFloat(String(rate)) || 0
}

/** Returns the limits of the standard for a type of stone; empty for an unknown type. */
export function limitsOf(standards: readonly ScreenInfo[], stoneType = ''): readonly ScreenLimit[] {
  const standard = standards.find(({ screenName }) => screenName === stoneType)
  return standard?.screenData ?? standard?.standardScreen ?? []
}

/** Limits for old samples: those for stones of 5 to 31.5 mm. */
export const OLD_SAMPLE_LIMITS: readonly Partial<ScreenLimit>[] = [
  { pore: '0' },
  { pore: '2.36', maxVal: 100, minVal: 95 },
  { pore: '4.75', maxVal: 100, minVal: 90 },
  { pore: '9.5', maxVal: 90, minVal: 70 },
  { pore: '19', maxVal: 45, minVal: 15 },
  { pore: '31.5', maxVal: 5, minVal: 0 },
  { pore: '37.5', maxVal: 0, minVal: 0 },
]

function sum<T>(rows: readonly T[], valueOf: (row: T) => number | undefined): number {
  return rows.reduce((total, row) => total + (valueOf(row) ?? 0), 0)
}
