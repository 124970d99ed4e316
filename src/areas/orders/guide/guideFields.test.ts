import { describe, expect, it } from 'vitest'
import { useForm } from '@/common/form/useForm'
import { contactChoices } from './choices'
import { guideFields, type GuideSituation } from './guideFields'
import { emptyGuideForm, type GuideForm } from './guideForm'
import { defaultSettings } from './guideSettings'

const situation: GuideSituation = {
  option: 'create',
  step: 1,
  isSale: false,
  settings: defaultSettings,
  periods: ['全天', '上午'],
  wasPostponed: false,
  isBookingClosed: false,
  isDuplicatePart: false,
  isStrengthOffered: (strength) => strength === 'C30',
}

/** Returns the messages that the fields show after validation. */
function getErrors(values: Partial<GuideForm>, more: Partial<GuideSituation> = {}): string[] {
  const form = { ...emptyGuideForm(), bookTime: '全天', ...values }
  const { fields, validate } = useForm(form, (current) => guideFields(current, { ...situation, ...more }))
  validate()
  return Object.values(fields.value).flatMap(({ error }) => error || [])
}

const pumping = { pourWay: 'ptpw_pumping' }
const stage = { constructionSite: '3层柱', stageAmount: 30, strengthNo: 'C30' }
const contact = { contactName: '王海涛', contactMobileNo: '13800000004' }

describe('the order guide', () => {
  it.each<[string, Partial<GuideForm>, string[], Partial<GuideSituation>?]>([
    ['a missing pouring method', {}, ['浇筑方式不能为空']],
    ['a pumped pour without pumps', pumping, ['固定泵不能为空', '汽车泵不能为空']],
    ["a customer's own truck pump with its arm length", { ...pumping, scTruckMountedPumpCount: 1, pumpArm: 37 }, []],
    ['a fixed pump without sizes', { ...pumping, fixedPumpCount: 1 }, ['泵送高度不能为空', '泵送长度不能为空']],
    [
      'sizes outside the allowed range',
      { ...pumping, fixedPumpCount: 1, pumpHeight: 0.5, pumpLength: 1001 },
      ['泵送高度不能小于1米', '泵送长度不能超过1000米'],
    ],
    [
      'missing sizes that the plant does not require',
      { ...pumping, truckMountedPumpCount: 1 },
      [],
      { settings: { ...defaultSettings, 'order-truck-pump-required-prop': [] } },
    ],
    [
      'a volume below one cubic metre',
      { ...pumping, ...stage, stageAmount: 0.5 },
      ['供货方量不能小于1方'],
      { step: 2 },
    ],
    [
      'a booking period that the plant does not have',
      { pourWay: 'ptpw_other', ...stage, bookTime: '夜里' },
      ['开盘时段不能为空'],
    ],
    [
      'a booking period in the past',
      { pourWay: 'ptpw_other', ...stage },
      ['开盘时间必须是未来时间'],
      { wasPostponed: true },
    ],
    ['a missing site contact', { ...pumping }, ['现场联系人不能为空', '联系方式不能为空'], { step: 3 }],
    [
      'an invalid phone number',
      { ...pumping, ...contact, contactMobileNo: '0571' },
      ['手机号码有误，请重填'],
      { step: 3 },
    ],
    [
      'a plan for a pumped pour without a site contact, even if the plant does not require one',
      { ...pumping, ...stage },
      ['现场联系人不能为空', '联系方式不能为空'],
      { step: 2, option: 'batchcreate', settings: { ...defaultSettings, 'order-required-prop': [] } },
    ],
  ])('shows the expected errors for %s', (_name, values, expected, more) =>
    expect(getErrors(values, more)).toEqual(expected),
  )

  it.each([
    ['2024-05-19', ['预约开盘开始日期不能晚于预约开盘结束日期', '预约开盘结束日期不能早于预约开盘开始日期']],
    ['2024-05-21', ['预约开盘时间间隔不能少于2天']],
    ['2024-05-22', []],
    ['2024-06-18', []],
    ['2024-06-19', ['预约开盘时间间隔不能超过30天']],
  ])('checks the length of a plan from 2024-05-20 to %s', (bookDurationFinish, expected) => {
    const values = { pourWay: 'ptpw_other', ...stage, ...contact, bookDurationStart: '2024-05-20', bookDurationFinish }
    expect(getErrors(values, { option: 'batchcreate' })).toEqual(expected)
  })
})

it('offers each site contact once, even if the phone number is listed under several names', () => {
  const person = (name: string, mobileNo: string) => ({ name, mobileNo, contactID: name })
  const [manager, worker] = [person('王海涛', '13800000004'), person('李明', '13800000005')]
  const project = { contractID: '1', contractNo: '1', projectName: '湖滨花园' }
  const choices = contactChoices({
    ...project,
    constructionManager: [manager],
    constructionMember: [worker, manager, { ...worker, name: '小李' }],
  })
  expect(choices.map(({ name }) => name)).toEqual(['王海涛(13800000004)', '李明(13800000005)'])
})
