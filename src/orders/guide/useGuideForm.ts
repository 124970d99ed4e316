import dayjs from 'dayjs'
import { computed, ref, watch } from 'vue'
import { useForm } from '@/common/form/useForm'
import { FeatureFormatter, type FeatureValues } from '@/common/orders/featureFormatter'
import { getDateFromBookTimeBaseParam } from '@/common/orders/bookingPeriods'
import { useLoginStore } from '@/store/modules/login'
import type { OrderOption } from '@/store/records/order'
import type { Project } from '@/store/records/project'
import { dayFromToday } from '@/util/dateUtil'
import { deviationOf } from './choices'
import { guideFields, type GuideStep } from './guideFields'
import { emptyGuideForm, isPumped, type GuideForm } from './guideForm'
import { usePlantOffer } from './usePlantOffer'

/** The inputs of the guide and how they depend on each other, on the plant and on the project. */
export function useGuideForm(option: OrderOption, project: Project | undefined) {
  const { getUserRoleGroup: group, getUserInfo: user } = useLoginStore()
  const isSale = group?.name === 'sale'
  const isPlan = option === 'batchcreate'
  const offer = usePlantOffer(project)
  const { settings, periods, allFeatures } = offer

  const step = ref<GuideStep>(1)
  const wasOver = ref(false)
  const isRepeated = ref(false)
  const form = useForm<GuideForm>(
    {
      ...emptyGuideForm(),
      ...(group?.name === 'customer' && { contactName: user?.name ?? '', contactMobileNo: user?.mobileNo ?? '' }),
    },
    (values) =>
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

  /** What the guide has proposed itself. A field that holds something else is the user's, or an order's. */
  const proposed: Partial<GuideForm> = emptyGuideForm()
  function propose(news: Partial<GuideForm>): void {
    Object.assign(values, news)
    Object.assign(proposed, news)
  }
  function proposeLate(news: Partial<GuideForm>): void {
    const keys = Object.keys(news) as (keyof GuideForm)[]
    propose(Object.fromEntries(keys.filter((key) => values[key] === proposed[key]).map((key) => [key, news[key]])))
  }
  function fill(news: Partial<GuideForm>): void {
    for (const key of Object.keys(news) as (keyof GuideForm)[]) delete proposed[key]
    form.reset({ ...values, ...news })
  }

  watch(periods, ([first = '']) => proposeLate({ bookTime: first }), { immediate: true })

  async function load(): Promise<void> {
    await offer.loadSettings()
    if (values.pourWay) proposeLate(firstDates())
    const slump = settings.value['default-slump']
    const slumpDeviation = project?.slumpDeviation || deviationOf(slump) || values.slumpDeviation
    if (slump) proposeLate({ slump, slumpDeviation })
    await offer.loadConcretes()
  }

  /** Days from today to the first that can be booked. */
  const daysAhead = computed(() => {
    if (isSale) return isPlan ? 1 : 0
    return settings.value[`app-cs-create-${isPumped(values) ? 'pump' : 'non-pump'}-order-limit-time`]
  })
  const minDate = computed(() => dayFromToday(daysAhead.value))

  function firstDates(): Partial<GuideForm> {
    if (isSale) return {}
    const last = dayFromToday(daysAhead.value + 10)
    return { bookDate: minDate.value, bookDurationStart: minDate.value, bookDurationFinish: last }
  }

  /** A booking that would be over by now moves to tomorrow. */
  function checkDateValide(): void {
    const day = isPlan ? 'bookDurationStart' : 'bookDate'
    const [, end] = getDateFromBookTimeBaseParam(values[day], values.bookTime)
    wasOver.value = end !== undefined && dayjs(end).isBefore(dayjs())
    if (wasOver.value) values[day] = dayFromToday(1)
  }

  function judgeForm(): boolean {
    if (step.value === 1) checkDateValide()
    return form.validate()
  }

  function slumpChanged(): void {
    values.slumpDeviation = deviationOf(values.slump) ?? values.slumpDeviation
  }

  /** Features that are not offered here stay as they were ordered. */
  function chooseFeatures(names: string[], figures: Record<string, FeatureValues>): void {
    const offered = new Set(allFeatures.value.map(({ featureID }) => featureID))
    values.prdTaskCharacteristic = [
      ...FeatureFormatter.getFeaturesValue(allFeatures.value, names, figures),
      ...values.prdTaskCharacteristic.filter(({ characteristicID }) => !offered.has(characteristicID)),
    ]
  }

  return {
    form,
    step,
    offer,
    role: group?.name,
    isSale,
    wasOver,
    isRepeated,
    minDate,
    load,
    propose,
    fill,
    firstDates,
    checkDateValide,
    judgeForm,
    slumpChanged,
    chooseFeatures,
  }
}
