import { computed, ref, watch } from 'vue'
import { useDayFromToday } from '@/common/form/useDayFromToday'
import { useForm, type Form } from '@/common/form/useForm'
import { FeatureFormatter, type FeatureValues } from '@/common/orders/featureFormatter'
import { postponeToTomorrow } from '@/common/orders/openingTime'
import { useLoginStore } from '@/store/modules/login'
import { notify } from '@/store/notify'
import type { OrderOption } from '@/store/records/order'
import type { Project } from '@/store/records/project'
import { deviationOf } from './choices'
import { guideFields, isNewOrder, type GuideStep } from './guideFields'
import { emptyGuideForm, isPumped, type GuideForm } from './guideForm'
import { usePlantOptions } from './usePlantOptions'

/** Creates the guide's form, whose fields depend on each other, on the plant and on the project. */
export function useGuideForm(option: OrderOption, project: Project | undefined) {
  const { getUserRoleGroup: group, getUserInfo: user } = useLoginStore()
  const isSale = group?.name === 'sale'
  const isPlan = option === 'batchcreate'
  const plantOptions = usePlantOptions(project)
  const { settings, periods, allFeatures } = plantOptions

  const step = ref<GuideStep>(1)
  const wasPostponed = ref(false)
  /** Whether the part was cleared, because another stage has the same part and strength. */
  const isDuplicatePart = ref(false)
  const form: Form<GuideForm> = useForm(
    {
      ...emptyGuideForm(),
      ...(group?.name === 'customer' && { contactName: user?.name ?? '', contactMobileNo: user?.mobileNo ?? '' }),
    },
    (values) =>
      guideFields(values, {
        option,
        step: step.value,
        isSale,
        settings: settings.current,
        periods: periods.value,
        wasPostponed: wasPostponed.value,
        isBookingClosed: isBookingClosed.value,
        isDuplicatePart: isDuplicatePart.value,
        isStrengthOffered: plantOptions.isStrengthOffered,
      }),
    // `useOrderGuide` asks instead, because the form also changes when the user looks at another stage.
    { discardQuestion: () => undefined },
  )
  const { values } = form

  /** Fills in the plant's defaults. A copied or changed order then replaces them with its own values. */
  function applyDefaults(): void {
    form.update({ bookTime: periods.value[0] ?? '' })
    const slump = settings.current['default-slump']
    if (!slump || form.isTouched('slump')) return
    form.update({ slump, slumpDeviation: project?.slumpDeviation || deviationOf(slump) || values.slumpDeviation })
  }

  const day = useDayFromToday()
  /** First day that can be booked, in days from today. */
  const daysAhead = computed(() => {
    if (isSale) return isPlan ? 1 : 0
    return settings.current[`app-cs-create-${isPumped(values) ? 'pump' : 'non-pump'}-order-limit-time`]
  })
  const minDate = computed(() => day(daysAhead.value))

  /** Salesmen may book for today, but their form starts with tomorrow, unless they copy an order. */
  function getFirstDates(): Partial<GuideForm> {
    const first = day(isSale && option !== 'copy' ? 1 : daysAhead.value)
    return { bookDate: first, bookDurationStart: first, bookDurationFinish: day(isSale ? 10 : daysAhead.value + 10) }
  }
  /** The default dates follow `minDate` only while the user is on the first step and has edited nothing. */
  const canUpdateDates = () => isNewOrder(option) && step.value === 1 && !form.dirty.value
  watch(minDate, () => canUpdateDates() && form.update(getFirstDates()), { immediate: true })

  const openingField = isPlan ? 'bookDurationStart' : 'bookDate'
  const bookedDays = () => (isPlan ? `${values.bookDurationStart}至${values.bookDurationFinish}` : values.bookDate)

  /**
   * Selects another pouring method, on which the first day that can be booked depends. Keeps the dates that the user has
   * entered, unless they can no longer be booked. Tells the user if the dates change.
   */
  function selectPourWay(pourWay: string): void {
    // The form shows no dates before the first choice.
    const shownDays = values.pourWay && bookedDays()
    values.pourWay = pourWay
    wasPostponed.value = false
    if (isSale) return
    form.update(getFirstDates())
    for (const field of ['bookDate', 'bookDurationStart', 'bookDurationFinish'] as const) {
      if (values[field] < minDate.value) values[field] = minDate.value
    }
    if (shownDays && shownDays !== bookedDays()) notify(`预约开盘日期已变更为${bookedDays()}`, 'info')
  }

  /** An existing order may keep its day. */
  const isBookingClosed = computed(() => isNewOrder(option) && values[openingField] < minDate.value)

  /** Moves a booking time in the past to tomorrow. */
  function checkDateValide(): void {
    const later = postponeToTomorrow({ bookDate: values[openingField], bookTime: values.bookTime })
    wasPostponed.value = later !== undefined
    if (later) values[openingField] = later.bookDate
  }

  function judgeForm(): boolean {
    checkDateValide()
    // The booked time can pass while the guide is open, and only the first step shows it.
    if (wasPostponed.value || isBookingClosed.value) step.value = 1
    return form.validate()
  }

  function updateSlumpDeviation(): void {
    values.slumpDeviation = deviationOf(values.slump) ?? values.slumpDeviation
  }

  /** Sets the selected features, and keeps the order's features that are not offered here. */
  function setFeatures(names: string[], featureValues: Record<string, FeatureValues>): void {
    const available = new Set(allFeatures.value.map(({ featureID }) => featureID))
    values.prdTaskCharacteristic = [
      ...FeatureFormatter.getFeaturesValue(allFeatures.value, names, featureValues),
      ...values.prdTaskCharacteristic.filter(({ characteristicID }) => !available.has(characteristicID)),
    ]
  }

  return {
    form,
    step,
    plantOptions,
    role: group?.name,
    isSale,
    wasPostponed,
    isDuplicatePart,
    minDate,
    applyDefaults,
    update: form.update,
    selectPourWay,
    checkDateValide,
    judgeForm,
    updateSlumpDeviation,
    setFeatures,
  }
}
