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
  wasOver: false,
  isTooLate: false,
  isRepeated: false,
  isStrengthOffered: (strength) => strength === 'C30',
}

/** Returns the messages that the fields show after validation. */
function faults(values: Partial<GuideForm>, more: Partial<GuideSituation> = {}): string[] {
  const form = { ...emptyGuideForm(), bookTime: '全天', ...values }
  const { fields, validate } = useForm(form, (now) => guideFields(now, { ...situation, ...more }))
  validate()
  return Object.values(fields.value).flatMap(({ error }) => error || [])
}

const pumping = { pourWay: 'ptpw_pumping' }
const stage = { constructionSite: '3层柱', stageAmount: 30, strengthNo: 'C30' }
const contact = { contactName: '王海涛', contactMobileNo: '13800000004' }

describe('the order guide', () => {
  it.each<[string, Partial<GuideForm>, string[], Partial<GuideSituation>?]>([
    ['no pour way', {}, ['浇筑方式不能为空']],
    ['no pumps', pumping, ['固定泵不能为空', '汽车泵不能为空']],
    ['a pump of the site with nothing missing', { ...pumping, scTruckMountedPumpCount: 1, pumpArm: 37 }, []],
    ['a fixed pump without its sizes', { ...pumping, fixedPumpCount: 1 }, ['泵送高度不能为空', '泵送长度不能为空']],
    [
      'sizes that are none',
      { ...pumping, fixedPumpCount: 1, pumpHeight: 0.5, pumpLength: 1001 },
      ['泵送高度不能小于1米', '泵送长度不能超过1000米'],
    ],
    [
      'sizes that may be left out',
      { ...pumping, truckMountedPumpCount: 1 },
      [],
      { settings: { ...defaultSettings, 'order-truck-pump-required-prop': [] } },
    ],
    ['less than a cubic metre', { ...pumping, ...stage, stageAmount: 0.5 }, ['供货方量不能小于1方'], { step: 2 }],
    [
      'a period that the plant does not have',
      { pourWay: 'ptpw_other', ...stage, bookTime: '夜里' },
      ['开盘时段不能为空'],
    ],
    ['a period that was over', { pourWay: 'ptpw_other', ...stage }, ['开盘时间必须是未来时间'], { wasOver: true }],
    ['no contact', { ...pumping }, ['现场联系人不能为空', '联系方式不能为空'], { step: 3 }],
    [
      'a wrong phone number',
      { ...pumping, ...contact, contactMobileNo: '0571' },
      ['手机号码有误，请重填'],
      { step: 3 },
    ],
    [
      'no contact of a plan, whatever the plant asks for',
      { ...pumping, ...stage },
      ['现场联系人不能为空', '联系方式不能为空'],
      { step: 2, option: 'batchcreate', settings: { ...defaultSettings, 'order-required-prop': [] } },
    ],
  ])('shows the expected errors for %s', (_name, values, found, more) => expect(faults(values, more)).toEqual(found))

  it.each([
    ['2024-05-19', ['预约开盘开始日期不能晚于预约开盘结束日期', '预约开盘结束日期不能早于预约开盘开始日期']],
    ['2024-05-21', ['预约开盘时间间隔不能少于2天']],
    ['2024-05-22', []],
    ['2024-06-18', []],
    ['2024-06-19', ['预约开盘时间间隔不能超过30天']],
  ])('checks the length of a plan from 2024-05-20 to %s', (bookDurationFinish, found) => {
    const values = { pourWay: 'ptpw_other', ...stage, ...contact, bookDurationStart: '2024-05-20', bookDurationFinish }
    expect(faults(values, { option: 'batchcreate' })).toEqual(found)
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
