import type { BatchStatistics, LearingPicRecord, ScreenInfo } from '@/store/records/aggregate'
import { analysisOf, sievesOf } from '../logic/samples'
import { demoUser } from './projects'
import { HOME_PLANT } from './tenants'
import type { DeepRequired } from '../types'
import type { World } from '../world'

/** A sample of aggregates with its pictures. */
export interface Sample {
  batchId: string
  tid: string
  /** The batch number that users see. */
  sort: number
  creatorName: string
  createTime: string
  picture: string | null
  data: Partial<BatchStatistics> | null
  records: (DeepRequired<LearingPicRecord> & { id: string })[]
}

/** Openings of the sieves in millimetres. */
export const SIZES = ['2.36', '4.75', '9.5', '16', '19', '26.5', '31.5']

/** Percentages that each sieve and all larger ones may retain together, from the smallest sieve to the largest. */
const LIMITS: Readonly<Record<string, readonly [most: number[], least: number[]]>> = {
  '5-31.5mm碎石': [
    [100, 100, 90, 70, 45, 20, 5],
    [95, 90, 70, 45, 15, 5, 0],
  ],
  '5-20mm碎石': [
    [100, 100, 80, 45, 10, 0, 0],
    [95, 90, 40, 15, 0, 0, 0],
  ],
  '10-20mm碎石': [
    [100, 100, 100, 70, 15, 0, 0],
    [100, 95, 85, 30, 0, 0, 0],
  ],
}

export const standards: ScreenInfo[] = Object.entries(LIMITS).map(([screenName, [most, least]]) => ({
  screenName,
  standardScreen: SIZES.map((pore, index) => ({ pore, maxVal: most[index] ?? 0, minVal: least[index] ?? 0 })),
}))

/** A picture of gravel, seen from above. */
export const gravelPicture = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300" viewBox="0 0 40 30"><path fill="#efe9dd" d="M0 0h40v30H0z"/>${Array.from(
    { length: 60 },
    (_, index) =>
      `<ellipse cx="${(index * 13) % 40}" cy="${(index * 17) % 30}" rx="${1 + (index % 3)}" ry="${1 + (index % 2)}" fill="#8${index % 9}8880"/>`,
  ).join('')}</svg>`,
)}`

export function seedSamples(world: World): void {
  const creatorName = demoUser(world, 'lab')?.name ?? ''
  for (let age = 25; age > 0; age -= 1) {
    const [standard] = standards.slice(age % standards.length)
    const pictures = age % 9 ? 1 + (age % 3) : 0
    const records = Array.from({ length: pictures }, (_, index) =>
      createRecognition(`${age}-${index}`, age * 7 + index, standard),
    )
    const createTime = new Date(world.clock.now().getTime() - age * 20 * 3_600_000).toISOString()
    const sample = world.samples.add({
      batchId: world.samples.newID(),
      tid: HOME_PLANT,
      sort: 126 - age,
      creatorName,
      createTime,
      picture: records.length ? gravelPicture : null,
      data: records.length
        ? { stoneType: standard?.screenName ?? '', sampleName: age % 4 ? '' : `${age}号料堆` }
        : null,
      records,
    })
    if (sample.data) Object.assign(sample.data, createStoredStatistics(sample))
  }
}

/** Returns the summary that the laboratory has stored with a sample, the largest sieve first. */
function createStoredStatistics(sample: Sample): Partial<BatchStatistics> {
  const analysis = analysisOf(sample)
  const { flakinessRate, cycleRate, superParticleSize } = analysis.aggregateResultAll
  const screenResult = sievesOf(analysis).map(({ pore, gradQuality: screen, rateStr }) => {
    return { pore, screen, screenRate: rateStr, fitRate: rateStr, error: 0 }
  })
  return { flakinessRate, cycleRate, superParticleSize, screenResult: screenResult.reverse() }
}

/** Mass of all stones in a picture, and mass of a single stone on each sieve, in milligrams. */
const PICTURE_MASS_MG = 1_800_000
const STONE_MASSES_MG = [150, 500, 2900, 7600, 16_500, 34_000, 58_000]

/**
 * Creates the recognition result for a picture of stones that meet the standard. The same `variant` always has the same
 * result. The stones on the largest sieve with a limit above zero count as oversized.
 */
export function createRecognition(id: string, variant: number, standard = standards[0]): Sample['records'][number] {
  const limits = standard?.standardScreen ?? []
  const coarseness = 0.7 + (variant % 20) / 100
  const retained = limits.map(({ minVal = 0, maxVal = 0 }) => minVal + (maxVal - minVal) * coarseness)
  const bins = STONE_MASSES_MG.map((mass, index) => {
    const share = (retained[index] ?? 0) - (retained[index + 1] ?? 0)
    const qty = Math.round((PICTURE_MASS_MG * share) / 100 / mass)
    return { size: SIZES[index] ?? '', qty, quality: qty * mass, flakinessQty: Math.round(qty / 14) }
  })
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
  const totalCount = sum(bins.map(({ qty }) => qty))
  const totalQuality = sum(bins.map(({ quality }) => quality))
  const largest = limits.filter(({ maxVal }) => maxVal).length - 1
  return {
    id,
    picture: gravelPicture,
    pictureThumb: gravelPicture,
    analysisPicture: gravelPicture,
    analysisPictureThumb: gravelPicture,
    totalCount,
    data: {
      stoneGradation: bins.map(({ size, qty, quality }, index) => ({
        sizeRange: `${size}-${SIZES[index + 1] ?? '37.5'}`,
        qty,
        quality,
        qualityRate: `${((quality / totalQuality) * 100).toFixed(2)}%`,
      })),
      stoneDistribute: bins,
      aggregateResult: {
        totalQuality,
        totalFlakinessQuality: sum(bins.map(({ flakinessQty }, index) => flakinessQty * (STONE_MASSES_MG[index] ?? 0))),
        totalCyclePer: totalCount * (0.8 + (variant % 5) / 100),
        totalArea: 0,
        superSizeQuality: sum(bins.slice(largest).map(({ quality }) => quality)),
      },
    },
  }
}
