import { atLeast, atMost, filled, moreThan, notLonger, notZero, phoneNumber, type Rule } from '@/common/form/rules'
import type { FieldSpec, FieldSpecs } from '@/common/form/useForm'
import type { OrderOption } from '@/store/records/order'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { lastOf } from '@/util/values'
import { isPumped, PUMPS, type GuideForm } from './guideForm'
import type { GuideSettings } from './guideSettings'

/**
 * Step 1 asks for the pouring method and the time, and step 2 for the stages of a pumped pour. Without pumps, there is
 * only one stage, and step 1 asks for it. Step 3 asks for the delivery and shows a summary. Plans have no step 3: their
 * last step asks for the delivery.
 */
export type GuideStep = 1 | 2 | 3

export interface GuideSituation {
  option: OrderOption
  step: GuideStep
  isSale: boolean
  settings: GuideSettings
  /** Names of the booking periods. */
  periods: readonly string[]
  /** The chosen period had already passed, so the date was moved. */
  wasPostponed: boolean
  /** The plant no longer takes orders for the chosen day. */
  isBookingClosed: boolean
  /** The part was cleared, because another stage has the same part and strength. */
  isDuplicatePart: boolean
  /** Whether the plant still makes this strength. */
  isStrengthOffered: (strength: string) => boolean
}

type Fields = FieldSpecs<GuideForm>

export const REPEATED_PART = '当前部位已存在, 不能重复创建'

export function guideSteps(option: OrderOption, form: Pick<GuideForm, 'pourWay'>): GuideStep[] {
  const steps: GuideStep[] = !form.pourWay || isPumped(form) ? [1, 2, 3] : [1, 3]
  return option === 'batchcreate' ? steps.filter((step) => step !== 3) : steps
}

export function isNewOrder(option: OrderOption): boolean {
  return option === 'create' || option === 'copy' || option === 'batchcreate'
}

/** Whether the plant's staff approve an order, or change one that is already approved. */
export function isApproving(option: OrderOption): boolean {
  return option === 'modifyApproved' || option === 'modifyAndApprove'
}

/** Returns the label, visibility and rules of each field for the guide's current values. */
export function guideFields(form: GuideForm, situation: GuideSituation): Fields {
  const { option, step, settings } = situation
  const pumped = isPumped(form)
  const isBookingShown = step === 1 && Boolean(form.pourWay)
  return {
    pourWay: { label: '浇筑方式', required: true, visible: step === 1, rules: [filled('浇筑方式不能为空')] },
    ...showIf(isBookingShown && pumped, pumpFields(form, settings)),
    ...showIf(pumped ? step === 2 : isBookingShown, stageFields(situation)),
    ...showIf(isBookingShown && !pumped, { points: pointsField }),
    ...showIf(isBookingShown, bookingFields(form, situation)),
    ...showIf(step === lastOf(guideSteps(option, form)), deliveryFields(situation)),
  }
}

/** Hides the fields unless `isShown` is set. */
function showIf(isShown: boolean, fields: Fields): Fields {
  const specs = Object.entries(fields) as [keyof GuideForm, FieldSpec<unknown>][]
  return Object.fromEntries(specs.map(([key, spec]) => [key, { ...spec, visible: isShown && spec.visible !== false }]))
}

/** At least one pump is required, of any kind. */
function pumpFields(form: GuideForm, settings: GuideSettings): Fields {
  const orderedPumps = PUMPS.filter(({ key }) => form[key])
  const counts = PUMPS.map((pump) => {
    const required = !orderedPumps.length || orderedPumps.includes(pump)
    return [
      pump.key,
      { label: pump.label, required, rules: required && pump.emptyError ? [notZero(pump.emptyError)] : [] },
    ]
  })
  const sizeField = (key: 'pumpHeight' | 'pumpLength' | 'pumpArm', label: string): Fields => {
    const pumps = orderedPumps.filter(({ isTruckMounted }) => isTruckMounted === (key === 'pumpArm'))
    const required = pumps.some(({ sizesSetting }) => settings[sizesSetting].includes(key))
    return { [key]: { label, required, visible: pumps.length > 0, rules: sizeRules(label, required) } }
  }
  return {
    ...Object.fromEntries(counts),
    ...sizeField('pumpHeight', '泵送高度'),
    ...sizeField('pumpLength', '泵送长度'),
    ...sizeField('pumpArm', '泵车臂长'),
  }
}

function sizeRules(label: string, required: boolean): Rule<unknown>[] {
  const maximum = atMost(1000, `${label}不能超过1000米`)
  if (!required) return [maximum, atLeast(0, `${label}不能小于0米`)]
  return [filled(`${label}不能为空`), maximum, atLeast(1, `${label}不能小于1米`)]
}

function stageFields({ option, isDuplicatePart, isStrengthOffered }: GuideSituation): Fields {
  const labelPrefix = isApproving(option) ? '审核' : '预约'
  return {
    constructionSite: {
      label: '施工部位',
      required: true,
      rules: [filled(isDuplicatePart ? REPEATED_PART : '施工部位不能为空'), notLonger(100, '内容要小于100个字')],
    },
    stageAmount: {
      label: `${labelPrefix}供货方量`,
      required: true,
      rules: [
        filled('供货方量不能为空'),
        atMost(100000, '供货方量不能超过100000方'),
        atLeast(1, '供货方量不能小于1方'),
      ],
    },
    strengthNo: {
      label: '强度编号',
      required: true,
      rules: [
        filled('强度编号不能为空'),
        // An existing order may keep a strength that is no longer made.
        (strength) => isNewOrder(option) && !isStrengthOffered(strength) && '该强度已不供应，请重新选择',
      ],
    },
    stoneSpecification: { label: '石子规格', required: true, rules: [filled('石子规格不能为空')] },
    age: {
      label: '龄期',
      required: true,
      rules: [
        (age) => !(Number.parseInt(age) > 0) && '龄期不能为空',
        (age) => !Number.isInteger(Number(age)) && '龄期应为整数',
      ],
    },
    slump: {
      label: '坍落度',
      required: true,
      rules: [filled('坍落度不能为空'), atMost(260, '坍落度不能超过260'), atLeast(10, '坍落度不能小于10')],
    },
    slumpDeviation: {
      label: '坍落度误差',
      required: true,
      rules: [filled('坍落度误差不能为空'), atMost(30, '坍落度误差不能超过30'), atLeast(10, '坍落度误差不能小于10')],
    },
    targetVolume: {
      label: `${labelPrefix}供货速度`,
      required: true,
      rules: [
        filled('供货速度不能为空'),
        atMost(120, '供货速度不能超过120方/小时'),
        atLeast(1, '供货速度不能小于1方/小时'),
      ],
    },
  }
}

const pointsField: FieldSpec<unknown> = {
  label: '施工点数',
  required: true,
  rules: [filled('施工点数不能为空'), atMost(100, '施工点数不能超过100处'), moreThan(0, '施工点数不能小于1处')],
}

function bookingFields(form: GuideForm, { option, periods, wasPostponed, isBookingClosed }: GuideSituation): Fields {
  const labelPrefix = isApproving(option) ? '审核' : '预约'
  const isPlan = option === 'batchcreate'
  const { bookDurationStart: start, bookDurationFinish: finish } = form
  const days = IsoDateUtil.apartDateString(start, finish)
  const notClosed = () => isBookingClosed && '该日期已不能预约，请重新选择'
  return {
    bookDate: {
      label: `${labelPrefix}开盘日期`,
      required: true,
      visible: !isPlan,
      rules: [filled('开盘日期不能为空'), notClosed],
    },
    bookDurationStart: {
      label: '预约开盘开始日期',
      required: true,
      visible: isPlan,
      rules: [
        filled('预约开盘开始日期不能为空'),
        notClosed,
        () => start > finish && '预约开盘开始日期不能晚于预约开盘结束日期',
      ],
    },
    bookDurationFinish: {
      label: '预约开盘结束日期',
      required: true,
      visible: isPlan,
      rules: [
        filled('预约开盘结束日期不能为空'),
        () => finish < start && '预约开盘结束日期不能早于预约开盘开始日期',
        () => days < 2 && '预约开盘时间间隔不能少于2天',
        () => days >= 30 && '预约开盘时间间隔不能超过30天',
      ],
    },
    bookFrequency: { label: '预约频次', required: true, visible: isPlan, rules: [filled('预约频次不能为空')] },
    bookTime: {
      label: `${labelPrefix}开盘时段`,
      required: true,
      rules: [
        // Without a valid period, the order would be sent without its start and end times.
        (name) => !periods.includes(name) && '开盘时段不能为空',
        () => wasPostponed && '开盘时间必须是未来时间',
      ],
    },
  }
}

function deliveryFields({ option, step, isSale, settings }: GuideSituation): Fields {
  // A plan for a pumped pour always needs a contact.
  const isRequired = (key: string) =>
    (option === 'batchcreate' && step === 2) || settings['order-required-prop'].includes(key)
  const contactField = (key: string, label: string, ...rules: Rule<string>[]): FieldSpec<string> => ({
    label,
    required: isRequired(key),
    rules: isRequired(key) ? [filled(`${label}不能为空`), ...rules] : [],
  })
  return {
    address: { label: '交货地点' },
    prdTaskGeofence: { label: '坐标位置' },
    totalDistances: { label: '运距', visible: isSale },
    defaultDistance: { label: '默认运距', visible: isSale },
    contactName: contactField('contactName', '现场联系人'),
    contactMobileNo: contactField('contactMobileNo', '联系方式', phoneNumber),
    remark: { label: '备注' },
  }
}
