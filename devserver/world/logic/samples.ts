import type { BatchAnalysis } from '@/store/records/aggregate'
import { SIZES, standards, type Sample } from '../seed/samples'
import type { DeepRequired } from '../types'

/** Sums up all pictures of a sample. The service calls a mass `quality`. */
export function analysisOf({ records, data }: Sample): DeepRequired<BatchAnalysis> {
  const bins = SIZES.map((size, index) => {
    const parts = records.flatMap((record) => record.data.stoneDistribute[index] ?? [])
    const sum = (field: 'qty' | 'quality' | 'flakinessQty') => parts.reduce((total, part) => total + part[field], 0)
    return { size, qty: sum('qty'), quality: sum('quality'), flakinessQty: sum('flakinessQty') }
  })
  const total = (field: 'qty' | 'quality') => bins.reduce((sum, bin) => sum + bin[field], 0)
  const [totalQuality, totalQty] = [total('quality'), total('qty')]
  const sumOfPictures = (field: 'totalFlakinessQuality' | 'totalCyclePer' | 'superSizeQuality') =>
    records.reduce((sum, record) => sum + record.data.aggregateResult[field], 0)
  const formatShare = (mass: number) => (totalQuality ? `${((mass / totalQuality) * 100).toFixed(2)}%` : '0%')
  return {
    aggregateResultAll: {
      totalQuality,
      totalQty,
      stoneType: data?.stoneType ?? standards[0]?.screenName ?? '',
      flakinessRate: formatShare(sumOfPictures('totalFlakinessQuality')),
      cycleRate: totalQty ? Number((sumOfPictures('totalCyclePer') / totalQty).toFixed(2)) : 0,
      superParticleSize: formatShare(sumOfPictures('superSizeQuality')),
    },
    stoneGradationAll: bins.map(({ size, qty, quality }, index) => ({
      sizeRange: `${size}-${SIZES[index + 1] ?? '37.5'}`,
      qty,
      quality,
      qualityRate: formatShare(quality),
    })),
    stoneDistributeAll: bins,
  }
}

/**
 * Returns the mass that each sieve retains, and the percentage that it and all larger sieves retain together. The first
 * sieve is the finest.
 */
export function sievesOf({ stoneDistributeAll, aggregateResultAll }: DeepRequired<BatchAnalysis>) {
  const { totalQuality } = aggregateResultAll
  const masses = stoneDistributeAll.map(({ quality }) => quality)
  return SIZES.map((pore, index) => {
    const retained = masses.slice(index).reduce((sum, mass) => sum + mass, 0)
    return {
      pore,
      gradQuality: masses[index] ?? 0,
      rateStr: totalQuality ? `${((retained / totalQuality) * 100).toFixed(2)}%` : '0%',
    }
  })
}
