import { computed, inject, provide, reactive, shallowRef, type InjectionKey } from 'vue'
import { useDraftRefs } from '@/app/useDraft'
import { useTrackedInput } from '@/common/form/useTrackedInput'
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
import { getUnconfirmedCreates } from '@/store/requests/createRequests'
import { askUser } from '@/ui/alert'
import { isSame } from '@/util/values'
import { contactChoices, SLUMPS } from './choices'
import { guideSteps, isNewOrder } from './guideFields'
import { isPumped, SHARED_KEYS, type OrderStageForm } from './guideForm'
import { loadOrders, type LoadedOrders } from './loadOrders'
import type { GuideInput } from './orderRecords'
import { changesSharedFields, toGuideOrders, mergeUserChanges, type GuideOrders } from './guideOrders'
import { PURPOSES } from './purposes'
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

/**
 * Creates the state of the guide. Its parts are:
 *
 * - The form (`useGuideForm`) contains the values that all stages share, and those of the current stage.
 * - `useStages` has all stages. Selecting another stage copies its values into the form.
 * - `loaded` contains the orders that the user changes or copies. When they are loaded again, `applyOrders` updates the
 *   values that the user has not edited.
 * - `input` combines all this for `sendGuide.ts`, which sends it to the server.
 *
 * After a restart, the form restores its own draft, and `useDraftRefs` restores everything else.
 */
function createGuide() {
  const option = useOrderStore().getOrderOption || 'create'
  const project = useProjectStore().getCurProjectInfo
  const guideForm = useGuideForm(option, project)
  const { form, step, plantOptions } = guideForm
  const { values, fields } = form
  const stageList = useStages(values)
  const { stages, current } = stageList
  const { parts, addPart, removePart } = usePartHistory()
  /** Only salesmen choose the haul distances. */
  const offeredDistances = guideForm.isSale ? (project?.totalDistances ?? []) : undefined

  const createsOrders = isNewOrder(option)
  const isBlank = option === 'create' || option === 'batchcreate'
  /** Orders need a contract in progress. Without one, there are no pouring methods, so the user can't continue. */
  const isContractClosed = createsOrders && project?.state !== 'scs_progressing'

  /** The orders that are copied or changed: a single one or a whole sequence. */
  const loaded = shallowRef<LoadedOrders | undefined>(isContractClosed ? NO_ORDERS : undefined)
  const orders = computed(() => loaded.value?.orders ?? [])
  /** The values of these orders when they were last loaded. */
  const loadedValues = shallowRef<GuideOrders>()
  // The property names are part of saved drafts. The key contains the field names, so that a release with other fields
  // ignores the old draft, as the form does.
  const draftRefs = { step, ordered: loadedValues, list: stageList.list, current: stageList.current }
  useDraftRefs(`guide ${Object.keys(values).join()}`, draftRefs, hasChangedStages, () => {
    const message = getUnconfirmedCreates().length ? '上次下单没有收到回复，可能已经成功' : undefined
    return hasInput() ? { title: PURPOSES[option].discardQuestion, message } : undefined
  })

  /** Loads the orders. The guide opens after the plant's settings have loaded, too. */
  async function load(): Promise<void> {
    if (isContractClosed) return
    const taskID = useOrderStore().getOrderOID ?? ''
    const isOpen = loaded.value !== undefined
    const [latest] = await Promise.all([
      isBlank ? NO_ORDERS : loadOrders(taskID, option, guideForm.role === 'customer'),
      isOpen || plantOptions.loadRequired(),
    ])
    // Skip the plant's defaults after a restart: they would count as the user's changes to the order.
    if (!isOpen && !loadedValues.value) guideForm.applyDefaults()
    loaded.value = latest
    if (!isBlank) applyOrders(latest.orders, taskID, isOpen)
  }

  /** Fills the guide with the loaded orders, and keeps the user's changes. */
  function applyOrders(latestOrders: Order[], taskID: string, isOpen: boolean): void {
    useOrderStore().setOrdersInForm(latestOrders)
    const previous = loadedValues.value
    const latest = toGuideOrders(latestOrders, option, offeredDistances)
    const isChanged = previous && !isSame(previous, latest)
    if (isOpen && !isChanged) return
    const edited = { stages: stages.value, current: current.value }
    const orderIndex = option === 'copy' ? 0 : latest.taskIDs.indexOf(taskID)
    loadedValues.value = latest
    guideForm.update({ ...latest.shared, ...latest.stages[orderIndex] })
    if (!previous) stageList.replace(latest.stages, orderIndex)
    // A copy keeps the stages as the user left them, also after a restart.
    else if (createsOrders) stageList.replace(edited.stages, edited.current)
    else {
      const currentIndex = latest.taskIDs.indexOf(previous.taskIDs[edited.current] ?? taskID)
      stageList.replace(
        mergeUserChanges(edited.stages, previous, latest),
        currentIndex === -1 ? orderIndex : currentIndex,
      )
      // While the guide is open, `confirmUnchanged` tells the user about changes.
      if (isChanged && !isOpen) notifyRecordChanged('订单')
    }
  }

  const record = useRecord({ load, current: () => loaded.value })
  // Going back one step withdraws a change that has not been sent yet.
  useTrackedInput(() => step.value)
  const getVisibleValues = ({ orders }: LoadedOrders) => ({
    ...toGuideOrders(orders, option, offeredDistances),
    state: orders.map(({ state }) => state).join(),
  })

  if (isContractClosed) notify('当前合同不在执行中，不能下单')
  else plantOptions.loadChoices()

  function hasChangedStages(): boolean {
    return loadedValues.value !== undefined && !isSame(stages.value, loadedValues.value.stages)
  }

  /** Whether going back asks before discarding the user's input. In a new order, only a part or a volume counts. */
  function hasInput(): boolean {
    if (isBlank) return stages.value.some(({ constructionSite, stageAmount }) => constructionSite || stageAmount)
    return SHARED_KEYS.some(form.isTouched) || hasChangedStages()
  }

  /** Returns false and clears the part if another stage has the same part and strength. */
  function checkPart(): boolean {
    guideForm.isDuplicatePart.value = !stageList.requireNewPart()
    return !guideForm.isDuplicatePart.value
  }
  /** Adds the current stage's part to the suggestions, or returns false if another stage has the same part and strength. */
  function save2stageList(): boolean {
    if (!checkPart()) return false
    addPart(values.constructionSite)
    return true
  }
  /** Returns whether the current stage is valid and accepted. `consequence` ends the message about invalid fields. */
  function validateStage(consequence: string): boolean {
    if (form.validate()) return save2stageList()
    notify(`部位${current.value + 1}填写有误, ${consequence}`)
    return false
  }

  const steps = computed(() => guideSteps(option, values))
  const stepIndex = computed(() => steps.value.indexOf(step.value))
  function goNext(): void {
    if (!guideForm.judgeForm()) return notify('订单信息填写有误')
    const next = steps.value[stepIndex.value + 1] ?? step.value
    // Step 3 shows a summary, so the stages must be complete before it.
    if (next !== 3 || (save2stageList() && checkStrengths())) step.value = next
  }
  /**
   * Returns whether the plant still offers all strengths. If not, shows the first affected stage, because the user of a
   * copy may not have looked at it yet.
   */
  function checkStrengths(): boolean {
    const invalidIndex = createsOrders
      ? stages.value.findIndex(({ strengthNo }) => !plantOptions.isStrengthOffered(strengthNo))
      : -1
    if (invalidIndex === -1) return true
    stageList.show(invalidIndex)
    return validateStage('请重新选择强度')
  }
  function goBack(): void {
    step.value = steps.value[stepIndex.value - 1] ?? step.value
  }

  const featuresOf = ({ prdTaskCharacteristic }: OrderStageForm) =>
    FeatureFormatter.getFeatureShowString(useFeatureStore().getFeatures, prdTaskCharacteristic) || '无'

  return reactive({
    option,
    project,
    isModifying: !createsOrders,
    isOpen: computed(() => record.current !== undefined),
    state: computed(() => record.state),
    load: record.refresh,
    /** Resolves to true if the user agrees, and the orders are unchanged since the user saw them. */
    confirmUnchanged: (confirm?: () => Promise<boolean>) => confirmUnchanged(record, '订单', getVisibleValues, confirm),

    /** The parts whose orders are changed or approved together with the current order. */
    otherParts: computed(() => {
      const isAffected = (order: Order) =>
        order.taskID !== useOrderStore().getOrderOID &&
        (option === 'modifyAndApprove' || changesSharedFields(order, values, option, offeredDistances))
      return orders.value.flatMap((order, index) =>
        isAffected(order) ? (stages.value[index]?.constructionSite ?? []) : [],
      )
    }),
    /** All orders of the pour. */
    pour: computed(() => loaded.value?.pour ?? []),
    /** The same orders as the user saw them, if `confirmUnchanged` has found a change; otherwise empty. */
    formerPour: computed(() => record.former?.pour ?? []),

    step,
    isLast: computed(() => stepIndex.value === steps.value.length - 1),
    goNext,
    goBack,
    judgeForm: guideForm.judgeForm,
    values,
    fields,

    /** Whether the concrete is pumped. */
    isPouring: computed(() => isPumped(values)),
    isShowTagIfArrearage: computed(
      () =>
        guideForm.role === 'customer' &&
        plantOptions.settings.current['app-order-show-tag-if-arrearage'] &&
        project?.ifArrearage,
    ),
    pourWays: computed(() => (isContractClosed ? [] : plantOptions.pourWays.value)),
    loadPourWays: isContractClosed ? undefined : plantOptions.loadPourWays,
    /** Selects another pouring method. This removes all parts but one, so asks the user first if these have input. */
    async selectUnloadType(pourWay: string) {
      const removed = stageList.getFilledOthers()
      const names = removed.map(({ constructionSite }) => constructionSite || '未命名部位').join('、')
      const question = ['删除其他部位?', `更换浇筑方式后只能保留一个部位，将删除：${names}`] as const
      if (removed.length && !(await askUser(...question, { yes: '删除', danger: true }))) return
      guideForm.selectPourWay(pourWay)
      stageList.removeOthers()
    },

    minDate: guideForm.minDate,
    periods: plantOptions.periods,
    scheduleRemind: computed(() => (guideForm.wasPostponed.value ? MOVED_TO_TOMORROW : '')),
    checkDateValide: guideForm.checkDateValide,

    stages,
    /** Index of the current stage. */
    curStageId: current,
    mChangeOrderStage(stage: number) {
      if (stage !== current.value && validateStage('切换阶段失败')) stageList.show(stage)
    },
    addStage() {
      if (stageList.canAddStage() && validateStage('添加阶段失败')) stageList.add()
    },
    copyOrderStage(stage: number) {
      if (stageList.canAddStage() && validateStage('拷贝失败')) stageList.add(stage)
    },
    delOrderStage: stageList.remove,
    save2stageList,

    /** The parts that were entered on this device, the latest first. */
    parts: computed(() => parts.value.map((part) => ({ value: part, name: part })).reverse()),
    removePart,
    checkPart,
    strengths: plantOptions.strengths,
    strengthChanged() {
      values.stoneSpecification = plantOptions.stoneSizeOf(values.strengthNo) || values.stoneSpecification
      checkPart()
    },
    stoneSizes: computed(() => {
      const sizes = new Set([...plantOptions.stoneSizes.value, plantOptions.stoneSizeOf(values.strengthNo) ?? ''])
      return [...sizes].filter(Boolean).map((size) => ({ value: size, name: `${size}mm` }))
    }),
    slumps: computed(() => {
      const slumps = new Set([...SLUMPS, plantOptions.settings.current['default-slump'], values.slump])
      return [...slumps].filter(Boolean).sort((a, b) => a - b)
    }),
    slumpAndErrorChanged: guideForm.updateSlumpDeviation,

    featuresShowValue: computed(() => featuresOf(values)),
    featureChoice: computed(() => {
      const { prdTaskCharacteristic: chosen } = values
      const allFeatures = plantOptions.allFeatures.value
      return {
        allFeatures,
        selectedFeatures: FeatureFormatter.getFeaturesSelectInfo(allFeatures, chosen),
        selectedFeaturesValue: FeatureFormatter.getFeaturesSelectValueInfo(allFeatures, chosen),
      }
    }),
    loadFeatures: plantOptions.loadFeatures,
    /** Call this with the features that the user has selected in the dialog. */
    getFeatureFromChild: guideForm.setFeatures,

    distances: (project?.totalDistances ?? []).map(distanceLabel),
    contacts: contactChoices(project),

    /** The data to send: `summary` is for the user to check, and `input` is for creating the request. */
    summary: computed(() => {
      const pourWay = funcGetPourTypeDispName(values.pourWay)
      const projectName = project?.projectName ?? ''
      return guideSummary(values, stages.value, { fields: fields.value, projectName, pourWay, featuresOf })
    }),
    input: computed<GuideInput>(() => ({
      form: values,
      stages: stages.value,
      project,
      role: guideForm.role,
      grades: useGradeStore().getGrades,
      orders: orders.value,
      sequence: loaded.value?.sequence,
    })),
  })
}
