import dayjs from 'dayjs'
import { computed, ref, shallowRef, watch } from 'vue'
import { useForm } from '@/common/form/useForm'
import { FeatureFormatter, type FeatureValues } from '@/common/orders/featureFormatter'
import { useBookingPeriods } from '@/common/orders/useBookingPeriods'
import { getDateFromBookTimeBaseParam } from '@/flow/steps/param'
import { useCodereferStore } from '@/store/modules/coderefer'
import { useFeatureStore, type Feature } from '@/store/modules/feature'
import { useGradeStore } from '@/store/modules/grade'
import { useLoginStore } from '@/store/modules/login'
import { useParamStore } from '@/store/modules/param'
import type { OrderOption } from '@/store/records/order'
import type { Project } from '@/store/records/project'
import { askSettings } from '@/store/settings'
import { DebugLog } from '@/util/debugLog'
import { BUILT_IN_STRENGTHS, deviationOf, inScope } from './choices'
import { guideFields, type GuideStep } from './guideFields'
import { dayAfterToday, emptyGuideForm, isPumped, type GuideForm } from './guideForm'
import { defaultSettings, SETTING_GROUPS } from './guideSettings'

/** The inputs of the guide, with what the plant and the project make of them. */
export function useGuideForm(option: OrderOption, project: Project | undefined) {
  const login = useLoginStore()
  const features = useFeatureStore()
  const grades = useGradeStore()
  const role = login.getUserRoleGroup?.name
  const isSale = role === 'sale'
  const isPlan = option === 'batchcreate'

  const step = ref<GuideStep>(1)
  const settings = shallowRef(defaultSettings)
  const periods = computed(() => useParamStore().getParamOrderBookDurationTime.map(({ name }) => name))
  const wasOver = ref(false)
  const isRepeated = ref(false)
  const start = emptyGuideForm()
  if (role === 'customer') {
    start.contactName = login.getUserInfo?.name ?? ''
    start.contactMobileNo = login.getUserInfo?.mobileNo ?? ''
  }
  const form = useForm<GuideForm>(start, (values) =>
    guideFields(values, {
      option,
      step: step.value,
      isSale,
      settings: settings.value,
      periods: periods.value,
      wasOver: wasOver.value,
      isRepeated: isRepeated.value,
    }),
  )
  const { values } = form

  /** What the user or an order has decided; what the plant suggests late leaves it alone. */
  const decided = new Set<keyof GuideForm>()
  function suggest(news: Partial<GuideForm>): void {
    const open = Object.entries(news).filter(([key]) => !decided.has(key as keyof GuideForm))
    Object.assign(values, Object.fromEntries(open))
  }
  function fill(news: Partial<GuideForm>): void {
    Object.keys(news).forEach((key) => decided.add(key as keyof GuideForm))
    form.reset(news)
  }
  watch(periods, ([first = '']) => suggest({ bookTime: first }), { immediate: true })

  const strengths = shallowRef(BUILT_IN_STRENGTHS)
  const allFeatures = shallowRef<readonly Feature[]>([])

  async function load(): Promise<void> {
    useBookingPeriods()
    const codes = useCodereferStore()
    codes.fetchCodeReferPourWay().catch(DebugLog.log)
    codes.fetchCodeReferStoneSize().catch(DebugLog.log)
    settings.value = await askSettings(SETTING_GROUPS, defaultSettings)
    if (values.pourWay) suggest(firstDates())
    const slump = settings.value['default-slump']
    if (slump)
      suggest({ slump, slumpDeviation: project?.slumpDeviation || deviationOf(slump) || values.slumpDeviation })
    await Promise.all([loadStrengths(), loadFeatures()])
  }

  async function loadStrengths(): Promise<void> {
    strengths.value = []
    await grades.fetchGrades()
    const offered = grades.getGrades.map(({ strengthNo }) => strengthNo)
    const agreed = project?.strength?.map(({ strengthNo }) => strengthNo)
    strengths.value = inScope(offered, agreed, settings.value['order-strengthno-select-scope'])
  }

  async function loadFeatures(): Promise<void> {
    await features.fetchFeatures()
    const offered = features.getFeatures.map(({ name }) => name)
    const agreed = project?.characteristic?.map(({ name }) => name)
    const names = inScope(offered, agreed, settings.value['order-characteristic-select-scope'])
    allFeatures.value = features.getFeatures.filter(({ name }) => names.includes(name))
  }

  /** Days from today until the first that can be booked. */
  const daysAhead = computed(() => {
    if (isSale) return isPlan ? 1 : 0
    return settings.value[`app-cs-create-${isPumped(values) ? 'pump' : 'non-pump'}-order-limit-time`]
  })
  const minDate = computed(() => dayAfterToday(daysAhead.value))

  function firstDates(): Partial<GuideForm> {
    if (isSale) return {}
    return {
      bookDate: minDate.value,
      bookDurationStart: minDate.value,
      bookDurationFinish: dayAfterToday(daysAhead.value + 10),
    }
  }

  function slumpChanged(): void {
    decided.add('slump').add('slumpDeviation')
    values.slumpDeviation = deviationOf(values.slump) ?? values.slumpDeviation
  }

  /** A booking that would be over by now moves to tomorrow. */
  function checkDateValide(): boolean {
    const day = isPlan ? 'bookDurationStart' : 'bookDate'
    decided.add('bookTime').add(day)
    const [, end] = getDateFromBookTimeBaseParam(values[day], values.bookTime)
    wasOver.value = end !== undefined && dayjs(end).isBefore(dayjs())
    if (wasOver.value) values[day] = dayAfterToday(1)
    return !wasOver.value
  }

  function judgeForm(): boolean {
    if (step.value === 1) checkDateValide()
    return form.validate()
  }

  /** Features that are not offered here stay as they were ordered. */
  function chooseFeatures(names: string[], figures: Record<string, FeatureValues>): void {
    const isOffered = (id: string) => allFeatures.value.some(({ featureID }) => featureID === id)
    values.prdTaskCharacteristic = [
      ...FeatureFormatter.getFeaturesValue(allFeatures.value, names, figures),
      ...values.prdTaskCharacteristic.filter(({ characteristicID }) => !isOffered(characteristicID)),
    ]
  }

  return {
    role,
    isSale,
    step,
    form,
    settings,
    periods,
    wasOver,
    isRepeated,
    strengths,
    allFeatures,
    minDate,
    load,
    fill,
    firstDates,
    slumpChanged,
    checkDateValide,
    judgeForm,
    chooseFeatures,
  }
}
