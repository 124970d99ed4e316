import { computed, shallowRef } from 'vue'
import { useBookingPeriods } from '@/common/orders/useBookingPeriods'
import { useCodereferStore } from '@/store/modules/coderefer'
import { useFeatureStore, type Feature } from '@/store/modules/feature'
import { useGradeStore } from '@/store/modules/grade'
import { useParamStore } from '@/store/modules/param'
import type { Project } from '@/store/records/project'
import { askSettings } from '@/store/settings'
import { DebugLog } from '@/util/debugLog'
import { oneAtATime } from '@/util/values'
import { BUILT_IN_STRENGTHS, inScope } from './choices'
import { defaultSettings, SETTING_GROUPS } from './guideSettings'

/** What the plant offers for a project. It arrives while the guide is in use already. */
export function usePlantOffer(project: Project | undefined) {
  const codes = useCodereferStore()
  const grades = useGradeStore()
  const features = useFeatureStore()

  const settings = shallowRef(defaultSettings)
  const strengths = shallowRef(BUILT_IN_STRENGTHS)
  const allFeatures = shallowRef<readonly Feature[]>([])

  const askPourWays = oneAtATime(() => codes.fetchCodeReferPourWay())

  async function loadSettings(): Promise<void> {
    useBookingPeriods()
    askPourWays().catch(DebugLog.log)
    codes.fetchCodeReferStoneSize().catch(DebugLog.log)
    settings.value = await askSettings(SETTING_GROUPS, defaultSettings)
  }

  /** Those of an earlier order are offered meanwhile. */
  const askStrengths = oneAtATime(async () => {
    offerStrengths()
    await grades.fetchGrades()
    offerStrengths()
  })

  function offerStrengths(): void {
    const offered = grades.getGrades.map(({ strengthNo }) => strengthNo)
    const agreed = project?.strength?.map(({ strengthNo }) => strengthNo)
    strengths.value = inScope(offered, agreed, settings.value['order-strengthno-select-scope'])
  }

  const askFeatures = oneAtATime(async () => {
    await features.fetchFeatures()
    const offered = features.getFeatures.map(({ name }) => name)
    const agreed = project?.characteristic?.map(({ name }) => name)
    const names = inScope(offered, agreed, settings.value['order-characteristic-select-scope'])
    allFeatures.value = features.getFeatures.filter(({ name }) => names.includes(name))
  })

  return {
    settings,
    strengths,
    askPourWays,
    askStrengths,
    allFeatures,
    askFeatures,
    periods: computed(() => useParamStore().getParamOrderBookDurationTime.map(({ name }) => name)),
    pourWays: computed(() => codes.getCodeReferPourWay.map(({ code, content }) => ({ value: code, name: content }))),
    stoneSizes: computed(() => codes.getCodeReferStoneSize.map(({ content }) => content)),
    /** The stones that a strength is made with. */
    stoneSizeOf: (strength: string) => grades.getGrades.find(({ strengthNo }) => strengthNo === strength)?.maximumSize,
    loadSettings,
    loadConcretes: () => Promise.all([askStrengths(), askFeatures()]),
  }
}
