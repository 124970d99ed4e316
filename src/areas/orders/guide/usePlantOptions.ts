import { computed } from 'vue'
import { loadBookingPeriods } from '@/common/orders/bookingPeriods'
import { retryUntilLoaded } from '@/common/page/retryUntilLoaded'
import { useSettings } from '@/common/page/useSettings'
import { useCodereferStore } from '@/store/modules/coderefer'
import { useFeatureStore } from '@/store/modules/feature'
import { useGradeStore } from '@/store/modules/grade'
import { useParamStore } from '@/store/modules/param'
import type { Project } from '@/store/records/project'
import { filterByScope, STRENGTHS } from './choices'
import { defaultSettings, SETTING_GROUPS } from './guideSettings'

/** Loads the options that the plant offers for a project. */
export function usePlantOptions(project: Project | undefined) {
  const codes = useCodereferStore()
  const grades = useGradeStore()
  const features = useFeatureStore()

  const settings = useSettings(SETTING_GROUPS, defaultSettings)
  /** The strengths that the plant makes. Undefined if the user may not read them. */
  const plantStrengths = computed(() =>
    grades.getGrades.length ? grades.getGrades.map(({ strengthNo }) => strengthNo) : undefined,
  )
  const strengths = computed(() => {
    const contracted = project?.strength?.map(({ strengthNo }) => strengthNo) ?? []
    const available = plantStrengths.value ?? [...new Set([...STRENGTHS, ...contracted])]
    return filterByScope(available, contracted, settings.current['order-strengthno-select-scope'])
  })
  /** All features that can be chosen for this project. */
  const allFeatures = computed(() => {
    const available = features.getFeatures.map(({ name }) => name)
    const contracted = project?.characteristic?.map(({ name }) => name)
    const names = filterByScope(available, contracted, settings.current['order-characteristic-select-scope'])
    return features.getFeatures.filter(({ name }) => names.includes(name))
  })

  return {
    settings,
    strengths,
    loadPourWays: codes.fetchCodeReferPourWay,
    allFeatures,
    loadFeatures: features.fetchFeatures,
    periods: computed(() => useParamStore().getParamOrderBookDurationTime.map(({ name }) => name)),
    pourWays: computed(() => codes.getCodeReferPourWay.map(({ code, content }) => ({ value: code, name: content }))),
    stoneSizes: computed(() => codes.getCodeReferStoneSize.map(({ content }) => content)),
    /** Returns the stone size that is used for a strength. */
    stoneSizeOf: (strength: string) => grades.getGrades.find(({ strengthNo }) => strengthNo === strength)?.maximumSize,
    /** Also true for strengths outside the contract. */
    isStrengthOffered: (strength: string) => plantStrengths.value?.includes(strength) ?? true,
    /** Loads everything that the guide needs to show and validate a booking. */
    loadRequired: () => Promise.all([settings.load(), loadBookingPeriods(), grades.fetchGrades()]),
    /** Loads the lists of choices in the background. The guide opens without waiting for them. */
    loadChoices(): void {
      const lists = [codes.fetchCodeReferPourWay, codes.fetchCodeReferStoneSize, features.fetchFeatures]
      for (const fetchList of lists) void retryUntilLoaded(fetchList)()
    },
  }
}
