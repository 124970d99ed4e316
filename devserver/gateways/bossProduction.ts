import { countStatistics } from '../world/statistics'
import { materials } from '../world/seed/materials'
import { productionOf, type Production } from '../world/production'
import { createAnalysisRoutes, getStableFactor, roundAmount, type Analysis } from './bossAnalysis'

const TEN_THOUSAND = 10_000
/** Tons of each material in a cubic metre of concrete. In the response, sand is called `gravel`. */
export const TONS_PER_CUBIC_METRE = {
  cement: 0.28,
  mineral: 0.06,
  ash: 0.07,
  stone: 1.02,
  gravel: 0.76,
  admixture: 0.007,
}
/** Share of a month's production that is still to be delivered. */
export const UNDELIVERED_SHARE = 0.4
/** Price of a cubic metre, in units of 10,000 yuan. */
export const PRICE_PER_CUBIC_METRE = 0.045
const STRENGTHS = [30, 35, 40, 25, 50]

/** Analyses of contracts, production and quality tests. */
export const bossProduction = createAnalysisRoutes({
  BOSS_CONTRACT_QTY: ({ series }) => {
    // One contract for every 2,000 cubic metres.
    const getCounts = (period: string) => series('contracts', 0.0005, period).map(({ value }) => Math.ceil(value))
    return { thisYear: getCounts('thisYear'), lastYear: getCounts('lastYear') }
  },
  BOSS_CONTRACT_AMOUNT: seriesOfBothYears('contract amount', PRICE_PER_CUBIC_METRE),
  BOSS_CONTRACT_NUMBER: seriesOfBothYears('contract volume', 1 / TEN_THOUSAND),
  BOSS_CONTRACT_NEED_PROVIDE: seriesOfBothYears('volume to come', UNDELIVERED_SHARE / TEN_THOUSAND),
  BOSS_CONTRACT_AVG_DISTANCE: ratesOfBothYears('distance', (factor) => 18 * factor),
  BOSS_CONTRACT_TYPE_PROPORTION: ({ shares, total }) =>
    shares(['商住', '地铁', '商业', '道路', '厂房', '其它'], total('contracts', 0.0005, 'thisYear')).map(
      ({ name, value }) => ({ name, value: Math.ceil(value) }),
    ),
  BOSS_CONTRACT_OVER_PROPORTION: ({ shares, total }) => shares(['已完成', '未完成'], total('contracts', 0.0005)),

  BOSS_PRODUCE_DAILY: ({ world, tid }) => {
    const [from, to] = [0, 1].map((after) => Date.parse(world.clock.day(after))) as [number, number]
    const [today] = countStatistics(world, { tid, obj: 'g', period: 'daily', from, to })
    const { 'estimated-cubic-amount': planQty = 0, 'manufactured-cubic-amount': produceQty = 0 } = today?.values ?? {}
    return { planQty, produceQty }
  },
  BOSS_PRODUCE_ANNUAL: (analysis) => ({
    total: getProduction(analysis, 'thisYear', 'total'),
    pump: getProduction(analysis, 'thisYear', 'pump'),
    totalLast: getProduction(analysis, 'lastYear', 'total'),
  }),
  BOSS_CONSUME_TODAY: ({ total }) =>
    Object.fromEntries(
      Object.entries(TONS_PER_CUBIC_METRE).map(([material, tons]) => [material, total(material, tons, 'today')]),
    ),
  BOSS_CONSUME_TREND: (analysis) => {
    const [material = '', tons = 0] =
      Object.entries(TONS_PER_CUBIC_METRE)[Number(analysis.getParam('materialType')) - 1] ?? []
    return seriesOfBothYears(material, tons / TEN_THOUSAND)(analysis)
  },

  BOSS_EXPECTED_STRENGTH: () => STRENGTHS,
  BOSS_STRENGTH_NORMAL_DISTRIBUTION: (analysis) => {
    const [expectedStrength, testCount] = [
      Number(analysis.getParam('expectedStrength')),
      analysis.total('tests', 0.01, 'thisYear'),
    ]
    const shares = [0.02, 0.08, 0.2, 0.28, 0.22, 0.13, 0.05, 0.02]
    return shares.map((share, index) => ({
      actualStrength: expectedStrength - 1 + index,
      count: Math.round(testCount * share),
    }))
  },
  BOSS_STRENGTH_PASS_RATE: ratesOfBothYears('strength', passRate),
  BOSS_MATERIAL_QUALITY_SUPPLIERS: () => [...new Set(materials.map(({ supplier }) => supplier))],
  BOSS_MATERIAL_PASS_RATE: ({ getParam, rates }) => rates(getParam('materialType') + getParam('supplier'), passRate),
  BOSS_QUALITY_ACCIDENT: ({ getParam }) =>
    ['强度不足', '离析', '开裂'].map((name, index) => ({
      name,
      count: index + 1,
      account: roundAmount(3 * getStableFactor(name + getParam('timeLimit'))),
    })),
})

function seriesOfBothYears(name: string, perCubicMetre: number) {
  return ({ series }: Analysis) => ({
    thisYear: series(name, perCubicMetre, 'thisYear'),
    lastYear: series(name, perCubicMetre, 'lastYear'),
  })
}

function ratesOfBothYears(name: string, valueOf: (factor: number) => number) {
  return ({ rates }: Analysis) => ({
    thisYear: rates(name, valueOf, 'thisYear'),
    lastYear: rates(name, valueOf, 'lastYear'),
  })
}

export function passRate(factor: number): number {
  return 0.84 + factor / 8
}

function getProduction({ world, tid }: Analysis, period: string, kind: keyof Production): number[] {
  return productionOf(world, tid, period).map(({ [kind]: volume }) => roundAmount(Number(volume) / TEN_THOUSAND))
}
