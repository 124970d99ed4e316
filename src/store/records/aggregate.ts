/* The service calls a mass `quality`. All masses are in milligrams. Most percentages are texts such as "12.50%". */

/** The stones of a sample within one range of sizes. */
export interface StoneGradation {
  sizeRange: string
  qty?: number
  quality?: number
  qualityRate?: string
}

export interface StoneDistribution {
  size: string
  qty?: number
  quality?: number
  /** Flat or elongated particles. */
  flakinessQty?: number
}

/** The result for one sieve of a batch, as displayed and saved. */
export interface ScreenResult {
  pore: string
  /** The mass on this sieve. */
  screen?: number
  /** Cumulative retained percentage by sieving, and by recognition. */
  screenRate?: string | number
  fitRate?: string
  /** The difference between these two percentages. */
  error?: number
}

export interface BatchStatistics {
  /** Name of a stone type, as in `ScreenInfo`. */
  stoneType?: string
  flakinessRate?: string | number
  /** The average roundness of the stones. */
  cycleRate?: string | number
  /** The share of oversized stones in the mass. */
  superParticleSize?: string | number
  screenResult?: ScreenResult[]
  /** Missing in older versions of the service. */
  totalQty?: number
  sampleName?: string
}

/** One trial of an aggregate sample. */
export interface LearingPicBatch {
  batchId: string
  /** The batch number that users see. */
  sort: number
  creatorName?: string
  createTime: string
  picture?: string
  pictureThumb?: string
  /** Absent until the batch has results. */
  data?: BatchStatistics
}

export interface LearingPicBatchBody {
  picture: string | null
  /** Unknown values are sent as null. */
  data: { [K in keyof BatchStatistics]: BatchStatistics[K] | null }
}

interface AggregateTotals {
  totalQuality?: number
  totalQty?: number
  stoneType?: string
  flakinessRate?: string | number
  cycleRate?: string | number
  superParticleSize?: string | number
}

/** The service's analysis of a whole batch. */
export interface BatchAnalysis {
  aggregateResultAll?: AggregateTotals
  stoneGradationAll?: StoneGradation[]
  stoneDistributeAll?: StoneDistribution[]
}

/** The totals for one sieve of a batch. The service updates them after each picture. */
export interface SieveSum {
  pore: string
  gradQuality?: number
  /** Cumulative retained percentage. */
  rateStr?: string
}

interface RecognizedPicture {
  picture: string
  pictureThumb?: string
}

/** A picture that was just recognized or removed, with the updated totals of its batch. */
export interface GravelSizeInfo extends RecognizedPicture {
  id: string
  data?: BatchAnalysis & {
    /** Values of this picture alone. Empty if it shows nothing that can be measured. */
    stoneGradation?: StoneGradation[]
    /** From the smallest sieve to the largest. */
    screenResultAll?: SieveSum[]
  }
}

export interface LearingPicRecord extends RecognizedPicture {
  id?: string
  analysisPicture?: string
  analysisPictureThumb?: string
  totalCount?: number
  data?: {
    stoneGradation?: StoneGradation[]
    stoneDistribute?: StoneDistribution[]
    aggregateResult?: {
      totalQuality?: number
      totalFlakinessQuality?: number
      totalCyclePer?: number
      totalArea?: number
      superSizeQuality?: number
    }
  }
}

export interface LearingPicBatchInfo {
  data?: LearingPicRecord[]
  statisticData?: BatchStatistics
  sampleInfo?: { batchSort?: number; sampleName?: string; createTime?: string; creatorName?: string }
  /** Absent for batches of an older version of the service. */
  screenData?: BatchAnalysis
}

/** The limits that the standard sets for one stone type: each sieve's cumulative retained percentage. */
export interface ScreenInfo {
  screenName: string
  /** The service sends the limits under either name. */
  screenData?: ScreenLimit[]
  standardScreen?: ScreenLimit[]
}

export interface ScreenLimit {
  pore: string
  maxVal?: number
  minVal?: number
}

/** Result of measuring the stones in a picture. Only the test screen `aitest` uses it. */
export interface ClassifyInfo {
  data?: { len?: string | number; filePath?: string; filePathThumb?: string }
}

/** Result of classifying the stones in a picture. Only the test screen `aitest` uses it. */
export interface ClassificationInfo {
  result?: { name?: string; score?: number }
}
