import { expect, test } from 'vitest'
import type { LearingPicRecord, ScreenResult } from '@/store/records/aggregate'
import { gradingCurve } from './curves'
import { changeMasses, gradationOfOldPicture, resultsOf, resultsOfOldSample } from './sample'

const sieve = (pore: string, grams: number): ScreenResult => ({
  pore,
  screen: grams * 1000,
  screenRate: 0,
  fitRate: '10%',
  error: 0,
})
const rates = (rows: readonly ScreenResult[]) => rows.map(({ screenRate }) => screenRate)

test('changing the mass on one sieve recalculates the shares of all sieves', () => {
  const sieves = changeMasses([sieve('9.5', 0), sieve('4.75', 300), sieve('2.36', 600)], { 9.5: 100_000 })
  expect(rates(sieves)).toEqual(['10.00%', '40.00%', '100.00%'])
  const changed = changeMasses(sieves, { 9.5: 200_000 })
  expect(rates(changed)).toEqual(['18.18%', '45.45%', '100.00%'])
  expect(changed[1]?.error).toBeCloseTo(35.45)
  expect(rates(changeMasses([sieve('9.5', 5)], { 9.5: 0 }))).toEqual([0])
})

test('a sample has no sieves if the service has returned none', () => {
  const stoneGradationAll = [{ sizeRange: '4.75-9.5', quality: 100, qualityRate: '100.00%' }]
  expect(resultsOf({ id: 'p1', picture: '', data: { stoneGradationAll } }).sieves).toEqual([])
})

test('the grading curve places each sieve at its size and has no value for missing ones', () => {
  const sieves = changeMasses([sieve('>9.5', 100), sieve('2.36', 300)], { '>9.5': 100_000 })
  const limits = ['2.36', '4.75', '9.5'].map((pore) => ({ pore, maxVal: 100, minVal: 50 }))
  expect(gradingCurve(sieves, limits).series[0]?.data).toEqual([100, null, 25])
})

test('the results of an old sample are the sums of its pictures by size', () => {
  const ranges = ['0-2.36', '2.36-4.75', '4.75-9.5']
  const picture = (masses: number[]) =>
    ({
      data: {
        stoneGradation: masses.map((quality, index) => ({
          sizeRange: ranges[index] ?? '',
          qty: '2',
          quality,
          qualityRate: '',
        })),
        stoneDistribute: [{ size: '5', qty: 3, quality: 1230, flakinessQty: 1 }],
        aggregateResult: { totalQuality: masses.reduce((sum, mass) => sum + mass, 0) },
      },
    }) as unknown as LearingPicRecord
  const results = resultsOfOldSample([picture([100, 200, 100]), picture([100, 300, 200])])
  expect(results.gradation.map(({ qty, qualityRate }) => [qty, qualityRate])).toEqual([
    [4, '20.00%'],
    [4, '50.00%'],
    [4, '30.00%'],
  ])
  expect(results.sieves.map(({ pore, screen, fitRate }) => [pore, screen, fitRate])).toEqual([
    ['4.75', 300, '30.00'],
    ['2.36', 500, '80.00'],
    ['0', 200, '100.00'],
  ])
  expect(gradationOfOldPicture(picture([100, 200, 100]))[1]?.qualityRate).toBe('50.00%')
  expect(results).toMatchObject({ totalQty: 6, totalQuality: 1000, grams: [2.46] })
  expect(resultsOfOldSample([picture([0])]).gradation[0]?.qualityRate).toBe('0')
})
