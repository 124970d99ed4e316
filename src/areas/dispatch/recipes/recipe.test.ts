import { expect, it } from 'vitest'
import type { ProportionLine, RecipeType } from '@/store/records/recipe'
import { recipeBody, withoutEmptyMortar } from './mixingLines'
import { dosage, totalOf, editDesign, getEditedLines, type EditedDesigns } from './recipe'
import { getDeviationError, parseTolerances, TOLERANCES } from './tolerances'

type Row = [type: string, design: number, water?: number, stone?: number]

const line = ([type, design, containWater = 0, containStone = 0]: Row, index = 0): ProportionLine => ({
  sid: String(index),
  material: '',
  sysMaterial: { type: `smt_${type}`, typeName: '', name: '' },
  useQuantityTheory: design,
  useQuantityDesign: design,
  useQuantityAdjustment: 0,
  useQuantityProduction: design,
  containWater,
  containStone,
})
/** Enters one quantity after the other, each into the result of the previous ones. */
const enterDesigns = (type: RecipeType, lines: readonly ProportionLine[], steps: [index: number, design: number][]) =>
  steps.reduce<EditedDesigns>((edits, step) => editDesign(edits, getEditedLines(type, lines, edits), ...step), {})
const productionOf = (lines: readonly ProportionLine[]) => lines.map((one) => one.useQuantityProduction)

const sand: Row = ['sand', 800, 5, 10]
const stone: Row = ['stone', 1000, 1]
const binders: Row[] = [
  ['concrete', 300],
  ['flyash', 100],
  ['additive', 8],
]

it.each<[string, RecipeType, Row[], [index: number, design: number], number[]]>([
  [
    'complete mix design',
    'ptp_concrete_production',
    [...binders, sand, stone, ['water', 170]],
    [5, 170],
    [300, 100, 8, 924, 930, 116],
  ],
  [
    'stone listed before the sand',
    'ptp_concrete_production',
    [stone, sand, ['water', 170]],
    [2, 170],
    [1010, 924, 116],
  ],
  [
    'two lines of stone',
    'ptp_concrete_production',
    [sand, stone, sand, stone, ['water', 170]],
    [4, 170],
    [924, 930, 924, 1010, 62],
  ],
  [
    'sand and stone contain more water than needed',
    'ptp_mortar_production',
    [sand, stone, ['water', 30], ['recycle_water', 20]],
    [2, 30],
    [924, 930, 0, -4],
  ],
  [
    'two lines of water',
    'ptp_concrete_production',
    [sand, stone, ['water', 100], ['water', 70]],
    [3, 70],
    [924, 930, 116, 116],
  ],
  ['more cement needs more additive', 'ptp_concrete_production', binders, [0, 500], [500, 100, 12]],
  [
    'more fly ash needs more additive, with two lines of cement',
    'ptp_concrete_production',
    [
      ['concrete', 150],
      ['concrete', 150],
      ['flyash', 100],
      ['additive', 8],
    ],
    [2, 200],
    [150, 150, 200, 10],
  ],
  ['changed additive', 'ptp_concrete_production', binders, [2, 9], [300, 100, 9]],
  ['more cement in mortar, whose additive stays the same', 'ptp_mortar_production', binders, [0, 500], [500, 100, 8]],
  ['fly ash set to 0', 'ptp_concrete_production', binders, [1, 0], [300, 0, 6]],
])('calculates the production quantities: %s', (_, type, rows, step, expected) => {
  const lines = rows.map(line)
  expect(productionOf(getEditedLines(type, lines, enterDesigns(type, lines, [step])))).toEqual(expected)
})

it('additives keep their share of the binder, even if the binder was 0 in between, and after saving', () => {
  const type = 'ptp_concrete_production'
  const lines = binders.map(line)
  const editsWithoutBinder = enterDesigns(type, lines, [
    [0, 0],
    [1, 0],
    [0, 300],
    [1, 100],
  ])
  expect(getEditedLines(type, lines, editsWithoutBinder)[2]?.useQuantityDesign).toBeCloseTo(8, 9)

  const edits = enterDesigns(type, lines, [
    [2, 10],
    [0, 500],
  ])
  const saved = getEditedLines(type, lines, edits)
  expect(productionOf(saved)).toEqual([500, 100, 15])
  expect(getEditedLines(type, saved, edits)).toEqual(saved)
  expect(saved.map((one) => dosage(one, saved))[2]).toBeCloseTo(2.5, 9)
  expect(dosage(line(['additive', 8]), [])).toBe(800)
})

/** Creates a mix design with these total quantities. */
const createRecipe = (theory: number, production: number) => ({
  taskProportionSid: '',
  mixerName: '',
  stateName: '',
  data: [{ ...line(['stone', 0]), useQuantityTheory: theory, useQuantityProduction: production }],
})
const setting = (code: keyof typeof TOLERANCES, content: string) => parseTolerances([{ code, content }])
const [concrete, mortar] = ['混凝土', '砂浆'].map((name) => `${name}配比误差超过2%，请重新调整`)

it.each([
  ['concrete at the upper limit', 1020, undefined, TOLERANCES, undefined],
  ['concrete at the lower limit', 980, undefined, TOLERANCES, undefined],
  ['concrete above the limit', 1021, undefined, TOLERANCES, concrete],
  ['concrete below the limit', 979, 1000, TOLERANCES, concrete],
  ['concrete and mortar above the limit', 1021, 1021, TOLERANCES, concrete],
  ['only mortar above the limit', 1000, 1021, TOLERANCES, mortar],
  ['mortar check disabled', 1000, 1021, setting('s_mortar_limit', '0'), undefined],
  ['concrete check disabled', 5000, 1000, setting('s_concrete_error_value', '0'), undefined],
  ['tolerance is not a number', 5000, 1000, setting('s_concrete_error_value', 'off'), undefined],
  [
    'limit that floating-point numbers represent inexactly',
    1071,
    1000,
    setting('s_concrete_error_value', '0.07'),
    '混凝土配比误差超过7%，请重新调整',
  ],
  ['no concrete mix design', undefined, 1000, TOLERANCES, concrete],
])('checks how far production deviates from theory: %s', (_, concreteTotal, mortarTotal, tolerances, expected) => {
  const mixingLine = {
    mixerName: '1号楼',
    ...(concreteTotal && { ptp_concrete_production: createRecipe(1000, concreteTotal) }),
    ...(mortarTotal && { ptp_mortar_production: createRecipe(1000, mortarTotal) }),
  }
  expect(getDeviationError(mixingLine, tolerances)).toBe(expected)
})

it('an empty mortar mix design is neither checked nor saved', () => {
  const saved = withoutEmptyMortar({
    mixerName: '1号楼',
    ptp_concrete_production: createRecipe(9, 9),
    ptp_mortar_production: { taskProportionSid: '', mixerName: '', data: [] },
  })
  expect([saved.ptp_mortar_production, getDeviationError(saved, TOLERANCES)]).toEqual([undefined, undefined])
})

it('saves missing water and stone contents as null, not as 0', () => {
  const incomplete = { ...line(['stone', 5]), containWater: undefined, containStone: undefined }
  const { prpDetail } = recipeBody({ ...createRecipe(9, 9), data: [incomplete] }, 'A1')
  expect(prpDetail).toMatchObject([{ useQuantityDesign: 5, containWater: null, containStone: null }])
})

it('water and stones contained in the sand and stone do not change the totals', () => {
  const lines = [...binders, sand, stone, ['water', 170] as Row].map(line)
  const balanced = getEditedLines('ptp_concrete_production', lines, editDesign({}, lines, 5, 170))
  expect([totalOf(balanced, 'useQuantityDesign'), totalOf(balanced, 'useQuantityProduction')]).toEqual([2378, 2378])
})
