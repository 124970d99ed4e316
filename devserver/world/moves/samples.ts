import type { BatchAnalysis } from '@/store/records/aggregate'
import { SIZES, standards, type Sample } from '../seed/samples'
import type { DeepRequired } from '../types'

/** Sums up all pictures of a sample. */
export function analysisOf({ records, data }: Sample): DeepRequired<BatchAnalysis> {
  const bins = SIZES.map((size, at) => {
    const parts = records.flatMap((record) => record.data.stoneDistribute[at] ?? [])
    const sum = (field: 'qty' | 'quality' | 'flakinessQty') => parts.reduce((total, part) => total + part[field], 0)
    return { size, qty: sum('qty'), quality: sum('quality'), flakinessQty: sum('flakinessQty') }
  })
  const total = (field: 'qty' | 'quality') => bins.reduce((sum, bin) => sum + bin[field], 0)
  const [totalQuality, totalQty] = [total('quality'), total('qty')]
  const ofPictures = (field: 'totalFlakinessQuality' | 'totalCyclePer' | 'superSizeQuality') =>
    records.reduce((sum, record) => sum + record.data.aggregateResult[field], 0)
  const share = (mass: number) => (totalQuality ? `${((mass / totalQuality) * 100).toFixed(2)}%` : '0%')
  return {
    aggregateResultAll: {
      totalQuality,
      totalQty,
      stoneType: data?.stoneType ?? standards[0]?.screenName ?? '',
      flakinessRate: share(ofPictures('totalFlakinessQuality')),
      cycleRate: totalQty ? Number((ofPictures('totalCyclePer') / totalQty).toFixed(2)) : 0,
      superParticleSize: share(ofPictures('superSizeQuality')),
    },
    stoneGradationAll: bins.map(({ size, qty, quality }, at) => ({
      sizeRange: `${size}-${SIZES[at + 1] ?? '37.5'}`,
      qty,
      quality,
      qualityRate: share(quality),
    })),
    stoneDistributeAll: bins,
  }
}

/** Mass that each sieve holds back, and its share with all larger sieves, the finest sieve first. */
export function sievesOf({ stoneDistributeAll, aggregateResultAll }: DeepRequired<BatchAnalysis>) {
  const { totalQuality } = aggregateResultAll
  const masses = stoneDistributeAll.map(({ quality }) => quality)
  return SIZES.map((pore, at) => {
    const above = masses.slice(at).reduce((sum, mass) => sum + mass, 0)
    return {
      pore,
      gradQuality: masses[at] ?? 0,
      rateStr: totalQuality ? `${((above / totalQuality) * 100).toFixed(2)}%` : '0%',
    }
  })
}
