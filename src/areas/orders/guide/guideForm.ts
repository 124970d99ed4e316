import type { OrderFeature, PumpCounts, PumpSizes } from '@/store/records/order'
import type { GeoFence } from '@/store/records/project'
import { dayFromToday } from '@/util/dateUtil'

/** One part of a pour, which becomes one order. */
export interface OrderStageForm {
  constructionSite: string
  /** Cubic metres. */
  stageAmount: number | null
  strengthNo: string
  /** Includes features of an existing order that are no longer offered. */
  prdTaskCharacteristic: OrderFeature[]
  stoneSpecification: string
  /** Age in days at which the concrete must have its strength, as typed or chosen. */
  age: string
  slump: number
  slumpDeviation: number
  /** Cubic metres an hour. */
  targetVolume: number
}

/** All values that the guide asks for. Of the stages, it contains only the current one. Dates are YYYY-MM-DD. */
export interface GuideForm extends OrderStageForm, PumpCounts, PumpSizes {
  /** Code of a pouring method. */
  pourWay: string
  /** Number of places where concrete is poured at the same time. */
  points: number

  bookDate: string
  bookDurationStart: string
  bookDurationFinish: string
  /** Days from one order of a plan to the next. */
  bookFrequency: 1 | 2
  /** Name of a booking period. */
  bookTime: string

  address: string
  prdTaskGeofence: Required<GeoFence>
  /** Labels of the chosen haul distances. */
  totalDistances: string[]
  defaultDistance: string
  contactName: string
  contactMobileNo: string
  remark: string
}

/** The kinds of pumps. `sizesSetting` is the plant's setting that lists the sizes that are required for a kind. */
export const PUMPS = [
  {
    key: 'fixedPumpCount',
    type: 'ptpt_fixed',
    label: '固定泵',
    emptyError: '固定泵不能为空',
    isTruckMounted: false,
    sizesSetting: 'order-fixed-pump-required-prop',
  },
  {
    key: 'truckMountedPumpCount',
    type: 'ptpt_car',
    label: '汽车泵',
    emptyError: '汽车泵不能为空',
    isTruckMounted: true,
    sizesSetting: 'order-truck-pump-required-prop',
  },
  {
    key: 'selfContainedPumpCount',
    type: 'ptpt_selfprepare',
    label: '自备固定泵',
    emptyError: '',
    isTruckMounted: false,
    sizesSetting: 'order-self-fixed-pump-required-prop',
  },
  {
    key: 'scTruckMountedPumpCount',
    type: 'ptpt_selfcar',
    label: '自备汽车泵',
    emptyError: '',
    isTruckMounted: true,
    sizesSetting: 'order-self-truck-pump-required-prop',
  },
] as const

/** Fields that each stage has separately. Their values change when another stage is selected. */
export const STAGE_KEYS = [
  'constructionSite',
  'stageAmount',
  'strengthNo',
  'prdTaskCharacteristic',
  'stoneSpecification',
  'age',
  'slump',
  'slumpDeviation',
  'targetVolume',
] as const satisfies readonly (keyof OrderStageForm)[]

export function isPumped({ pourWay }: Pick<GuideForm, 'pourWay'>): boolean {
  return pourWay === 'ptpw_pumping'
}

export function pumpTotal(form: PumpCounts): number {
  return PUMPS.reduce((sum, { key }) => sum + (form[key] ?? 0), 0)
}

export function emptyGuideForm(): GuideForm {
  return {
    pourWay: '',
    fixedPumpCount: null,
    truckMountedPumpCount: null,
    selfContainedPumpCount: null,
    scTruckMountedPumpCount: null,
    pumpHeight: null,
    pumpLength: null,
    pumpArm: null,
    points: 1,

    constructionSite: '',
    stageAmount: null,
    strengthNo: '',
    prdTaskCharacteristic: [],
    stoneSpecification: '5-31.5',
    age: '28',
    slump: 120,
    slumpDeviation: 30,
    targetVolume: 35,

    bookDate: dayFromToday(1),
    bookDurationStart: dayFromToday(1),
    bookDurationFinish: dayFromToday(10),
    bookFrequency: 1,
    bookTime: '',

    address: '',
    prdTaskGeofence: { center: [], radius: 200, type: 'circle' },
    totalDistances: [],
    defaultDistance: '',
    contactName: '',
    contactMobileNo: '',
    remark: '',
  }
}

/** Fields that all stages share. */
export const SHARED_KEYS = (Object.keys(emptyGuideForm()) as (keyof GuideForm)[]).filter(
  (key) => !STAGE_KEYS.some((stageKey) => stageKey === key),
)
