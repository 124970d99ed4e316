import { computed, inject, provide, reactive, shallowRef, type InjectionKey } from 'vue'
import { useDraftRefs } from '@/app/useDraft'
import { confirmUnchanged, notifyRecordChanged } from '@/common/record/confirmUnchanged'
import { useRecord } from '@/common/record/useRecord'
import { MOVED_TO_TOMORROW } from '@/common/orders/openingTime'
import { distanceLabel } from '@/common/orders/orderFields'
import { FeatureFormatter } from '@/common/orders/featureFormatter'
import { funcGetPourTypeDispName } from '@/common/orders/pourWays'
import { useFeatureStore } from '@/store/modules/feature'
import { useGradeStore } from '@/store/modules/grade'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import type { Order } from '@/store/records/order'
import { notify } from '@/store/notify'
import { isSame } from '@/util/values'
import { contactChoices, SLUMPS } from './choices'
import { guideSteps, isNewOrder } from './guideFields'
import { isPumped, SHARED_KEYS, type OrderStageForm } from './guideForm'
import { loadOrders, type LoadedOrders } from './loadOrders'
import type { GuideInput } from './orderRecords'
import { toGuideOrders, mergeUserChanges, type GuideOrders } from './guideOrders'
import { guideSummary } from './summary'
import { useGuideForm } from './useGuideForm'
import { usePartHistory } from './usePartHistory'
import { useStages } from './useStages'

export type OrderGuide = ReturnType<typeof createGuide>

const key: InjectionKey<OrderGuide> = Symbol('order guide')

const NO_ORDERS: LoadedOrders = { orders: [], pour: [], sequence: undefined }

/** Creates the guide of a screen and provides it to the screen's components. */
export function useOrderGuide(): OrderGuide {
  const guide = createGuide()
  provide(key, guide)
  return guide
}

/** Returns the guide that the surrounding screen has created. */
export function useGuide(): OrderGuide {
  const guide = inject(key)
  if (!guide) throw new Error('there is no order guide around this component')
  return guide
}

/** Creates the state of the guide: its form, stages and current step. */
function createGuide() {
  const option = useOrderStore().getOrderOption || 'create'
  const project = useProjectStore().getCurProjectInfo
  const inputs = useGuideForm(option, project)
  const { form, step, offer } = inputs
  const { values, fields } = form
  const stageList = useStages(values)
  const { stages, current } = stageList
  const { parts, remember, forget } = usePartHistory()

  const isNew = isNewOrder(option)
  const isBlank = option === 'create' || option === 'batchcreate'
  /** Orders need a contract in progress. For other contracts, there are no pour ways, so the user can't continue. */
  const isClosed = isNew && project?.state !== 'scs_progressing'

  /** The orders that are copied or changed: a single one or a whole sequence. */
  const loaded = shallowRef<LoadedOrders | undefined>(isClosed ? NO_ORDERS : undefined)
  const orders = computed(() => loaded.value?.orders ?? [])
  /** The values of these orders when they were last loaded. */
  const ordered = shallowRef<GuideOrders>()
  // The key contains the field names, so that a release with other fields ignores the old draft, as the form does.
  const begun = { step, ordered, list: stageList.list, current: stageList.current }
  useDraftRefs(`guide ${Object.keys(values).join()}`, begun, changedStages)

  /** Loads the orders. The guide opens after the plant's settings have loaded, too. */
  async function load(): Promise<void> {
    if (isClosed) return
    const taskID = useOrderStore().getOrderOID ?? ''
    const isOpen = loaded.value !== undefined
    const [now] = await Promise.all([
      isBlank ? NO_ORDERS : loadOrders(taskID, option, inputs.role === 'customer'),
      isOpen || offer.known(),
    ])
    // Skip the plant's defaults after a restart: they would count as the user's changes to the order.
    if (!isOpen && !ordered.value) inputs.begin()
    loaded.value = now
    if (!isBlank) take(now.orders, taskID, isOpen)
  }

  /** Fills the guide with the reloaded orders, and keeps the user's changes. */
  function take(news: Order[], taskID: string, isOpen: boolean): void {
    useOrderStore().setOrdersInForm(news)
    const before = ordered.value
    const now = toGuideOrders(news, option, inputs.isSale)
    const isChanged = before && !isSame(before, now)
    if (isOpen && !isChanged) return
    const typed = { stages: stages.value, current: current.value }
    const at = option === 'copy' ? 0 : now.taskIDs.indexOf(taskID)
    ordered.value = now
    inputs.fill({ ...now.shared, ...now.stages[at] })
    if (!before) stageList.replace(now.stages, at)
    // A copy keeps the stages as the user left them, also after a restart.
    else if (isNew) stageList.replace(typed.stages, typed.current)
    else {
      const inView = now.taskIDs.indexOf(before.taskIDs[typed.current] ?? taskID)
      stageList.replace(mergeUserChanges(typed.stages, before, now), inView === -1 ? at : inView)
      // While the guide is open, `confirmUnchanged` tells the user about changes.
      if (isChanged && !isOpen) notifyRecordChanged('订单')
    }
  }

  const record = useRecord({ load, held: () => loaded.value })
  const seenOf = ({ orders }: LoadedOrders) => ({
    ...toGuideOrders(orders, option, inputs.isSale),
    state: orders.map(({ state }) => state).join(),
  })

  if (isClosed) notify('当前合同不在执行中，不能下单')
  else offer.load()

  function changedStages(): boolean {
    return ordered.value !== undefined && !isSame(stages.value, ordered.value.stages)
  }

  function isNewPart(): boolean {
    inputs.isRepeated.value = !stageList.isNew()
    return !inputs.isRepeated.value
  }
  /** Accepts the current stage, unless another one has the same part and strength. */
  function save2stageList(): boolean {
    if (!isNewPart()) return false
    remember(values.constructionSite)
    return true
  }
  function leaveStage(failure: string): boolean {
    if (form.validate()) return save2stageList()
    notify(`部位${current.value + 1}填写有误, ${failure}`)
    return false
  }

  const steps = computed(() => guideSteps(option, values))
  const at = computed(() => steps.value.indexOf(step.value))
  function goNext(): void {
    if (!inputs.judgeForm()) return notify('订单信息填写有误')
    const next = steps.value[at.value + 1] ?? step.value
    if (next !== 3 || (save2stageList() && checkStrengths())) step.value = next
  }
  /**
   * Returns whether all strengths are still made. If not, shows the first affected stage, which may be new to the user
   * of a copy.
   */
  function checkStrengths(): boolean {
    const wrong = isNew ? stages.value.findIndex(({ strengthNo }) => !offer.isStrengthOffered(strengthNo)) : -1
    if (wrong === -1) return true
    stageList.show(wrong)
    return leaveStage('请重新选择强度')
  }
  function goBack(): void {
    step.value = steps.value[at.value - 1] ?? step.value
  }

  const featuresOf = ({ prdTaskCharacteristic }: OrderStageForm) =>
    FeatureFormatter.getFeatureShowString(useFeatureStore().getFeatures, prdTaskCharacteristic) || '无'

  return reactive({
    option,
    project,
    isModifying: !isNew,
    isOpen: computed(() => record.held !== undefined),
    state: computed(() => record.state),
    load: record.refresh,
    /** Resolves to true if the user agrees, and the orders are unchanged since the user saw them. */
    confirmUnchanged: (agrees?: () => Promise<boolean>) => confirmUnchanged(record, '订单', seenOf, agrees),

    /** The current pour, and the version that the user saw if a change stopped their request. */
    pour: computed(() => loaded.value?.pour ?? []),
    formerPour: computed(() => record.former?.pour ?? []),

    /** moves the date on at midnight unless the user has started, and reports an expired date */
    isTextField: computed(() => {
      if (isBlank) return stages.value.some(({ constructionSite, stageAmount }) => constructionSite || stageAmount)
      return SHARED_KEYS.some(form.isTouched) || changedStages()
    }),
    step,
    isLast: computed(() => at.value === steps.value.length - 1),
    goNext,
    goBack,
    judgeForm: inputs.judgeForm,
    values,
    fields,

    isPouring: computed(() => isPumped(values)),
    isShowTagIfArrearage: computed(
      () => inputs.role === 'customer' && offer.settings.now['app-order-show-tag-if-arrearage'] && project?.ifArrearage,
    ),
    pourWays: computed(() => (isClosed ? [] : offer.pourWays.value)),
    loadPourWays: isClosed ? undefined : offer.loadPourWays,
    selectUnloadType() {
      inputs.pourWayChanged()
      stageList.keepOne()
    },

    minDate: inputs.minDate,
    periods: offer.periods,
    scheduleRemind: computed(() => (inputs.wasOver.value ? MOVED_TO_TOMORROW : '')),
    checkDateValide: inputs.checkDateValide,

    stages,
    curStageId: current,
    mChangeOrderStage(stage: number) {
      if (stage !== current.value && leaveStage('切换阶段失败')) stageList.show(stage)
    },
    addStage() {
      if (stageList.canAddStage() && leaveStage('添加阶段失败')) stageList.add()
    },
    copyOrderStage(stage: number) {
      if (stageList.canAddStage() && leaveStage('拷贝失败')) stageList.add(stage)
    },
    delOrderStage: stageList.remove,
    save2stageList,

    parts: computed(() => parts.value.map((part) => ({ value: part, name: part }))),
    forgetPart: forget,
    judgePart: isNewPart,
    strengths: offer.strengths,
    strengthChanged() {
      values.stoneSpecification = offer.stoneSizeOf(values.strengthNo) || values.stoneSpecification
      isNewPart()
    },
    stoneSizes: computed(() => {
      const sizes = new Set([...offer.stoneSizes.value, offer.stoneSizeOf(values.strengthNo) ?? ''])
      return [...sizes].filter(Boolean).map((size) => ({ value: size, name: `${size}mm` }))
    }),
    slumps: computed(() => {
      const slumps = new Set([...SLUMPS, offer.settings.now['default-slump'], values.slump])
      return [...slumps].filter(Boolean).sort((a, b) => a - b)
    }),
    slumpAndErrorChanged: inputs.slumpChanged,

    featuresShowValue: computed(() => featuresOf(values)),
    featureChoice: computed(() => {
      const { prdTaskCharacteristic: chosen } = values
      const allFeatures = offer.allFeatures.value
      return {
        allFeatures,
        selectedFeatures: FeatureFormatter.getFeaturesSelectInfo(allFeatures, chosen),
        selectedFeaturesValue: FeatureFormatter.getFeaturesSelectValueInfo(allFeatures, chosen),
      }
    }),
    loadFeatures: offer.loadFeatures,
    getFeatureFromChild: inputs.chooseFeatures,

    distances: (project?.totalDistances ?? []).map(distanceLabel),
    contacts: contactChoices(project),

    /** The data to send: `summary` is for the user to check, and `input` is for creating the request. */
    summary: computed(() => {
      const pourWay = funcGetPourTypeDispName(values.pourWay)
      return guideSummary(values, stages.value, { fields: fields.value, pourWay, featuresOf })
    }),
    input: computed<GuideInput>(() => ({
      form: values,
      stages: stages.value,
      project,
      role: inputs.role,
      grades: useGradeStore().getGrades,
      orders: orders.value,
      sequence: loaded.value?.sequence,
    })),
  })
}
