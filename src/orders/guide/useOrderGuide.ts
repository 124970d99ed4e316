import { computed, inject, provide, reactive, ref, type InjectionKey } from 'vue'
import { FeatureFormatter } from '@/common/orders/featureFormatter'
import { funcGetPourTypeDispName } from '@/flow/steps/coderefer'
import { useCodereferStore } from '@/store/modules/coderefer'
import { useFeatureStore } from '@/store/modules/feature'
import { useGradeStore } from '@/store/modules/grade'
import { useOrderStore } from '@/store/modules/order'
import { useProjectStore } from '@/store/modules/project'
import type { Order, OrderSequence } from '@/store/records/order'
import { tell } from '@/store/tell'
import { DebugLog } from '@/util/debugLog'
import { LoadState } from '@/common/list/usePagedList'
import { distanceLabel, siteContacts, SLUMPS } from './choices'
import { guideSteps } from './guideFields'
import { isPumped, type OrderStageForm } from './guideForm'
import type { GuideInput } from './orderRecords'
import { loadOrders } from './loadOrders'
import { sharedFields, stageOfOrder } from './ordersToForm'
import { getPartHistory, savePartHistory } from './partHistory'
import { orderSummary } from './summary'
import { useGuideForm } from './useGuideForm'
import { useStages } from './useStages'

export type OrderGuide = ReturnType<typeof createGuide>

const key: InjectionKey<OrderGuide> = Symbol('order guide')

/** A new guide, for a screen and all that it is made of. */
export function useOrderGuide(): OrderGuide {
  const guide = createGuide()
  provide(key, guide)
  return guide
}

/** The guide of the screen that a component belongs to. */
export function useGuide(): OrderGuide {
  const guide = inject(key)
  if (!guide) throw new Error('there is no order guide around this component')
  return guide
}

/** The form, the stages and the way through them. */
function createGuide() {
  const option = useOrderStore().getOrderOption || 'create'
  const project = useProjectStore().getCurProjectInfo
  const inputs = useGuideForm(option, project)
  const { form, step, settings, wasOver, allFeatures, isSale } = inputs
  const { values, fields } = form
  const stageList = useStages(values)
  const { stages, current } = stageList

  const isNew = option === 'create' || option === 'copy' || option === 'batchcreate'
  /** A contract that is not under way takes no orders: without pour ways the guide goes nowhere. */
  const isClosed = isNew && project?.state !== 'scs_progressing'
  if (isClosed) tell('当前合同不在执行中，不能下单')
  else inputs.load().catch(DebugLog.log)

  const steps = computed(() => guideSteps(option, values))
  const isLast = computed(() => step.value === steps.value.at(-1))

  /** What is copied or changed, which may be a whole sequence. */
  const orders = ref<Order[]>([])
  const sequence = ref<OrderSequence>()
  const state = ref<LoadState>(LoadState.finished)

  async function loadSubject(): Promise<void> {
    const taskID = useOrderStore().getOrderOID ?? ''
    state.value = LoadState.loading
    const loaded = await loadOrders(taskID)
    const last = loaded.orders.at(-1)
    state.value = last ? LoadState.finished : LoadState.failed
    if (!last) return
    orders.value = loaded.orders
    sequence.value = loaded.sequence
    const all = loaded.orders.map((order) => stageOfOrder(order, option))
    const at = option === 'copy' ? 0 : loaded.orders.findIndex((order) => order.taskID === taskID)
    inputs.fill({ ...sharedFields(last, option, isSale), ...all[at] })
    if (option === 'copy') values.bookDate = inputs.minDate.value
    stageList.replace(all, at)
  }
  if (!isClosed && option !== 'create' && option !== 'batchcreate') loadSubject().catch(DebugLog.log)

  const parts = ref(getPartHistory())
  function forgetPart({ value }: { value: string }): void {
    parts.value = parts.value.filter((part) => part !== value)
  }
  function isNewPart(): boolean {
    inputs.isRepeated.value = !stageList.isNew()
    return !inputs.isRepeated.value
  }
  /** Takes the stage at hand as it is, unless it is there already. */
  function save2stageList(): boolean {
    if (!isNewPart()) return false
    const { constructionSite } = values
    if (constructionSite && !parts.value.includes(constructionSite)) {
      parts.value.push(constructionSite)
      savePartHistory(parts.value)
    }
    return true
  }
  function keepStage(failure: string): boolean {
    if (inputs.judgeForm()) return save2stageList()
    tell(`部位${current.value + 1}填写有误, ${failure}`)
    return false
  }

  function selectUnloadType(): void {
    Object.assign(values, inputs.firstDates())
    wasOver.value = false
    stageList.keepOne()
  }

  function goNext(): void {
    const next = steps.value[steps.value.indexOf(step.value) + 1]
    if (!inputs.judgeForm()) return tell('订单信息填写有误')
    if (next && (next !== 3 || save2stageList())) step.value = next
  }
  function goBack(): void {
    step.value = steps.value[steps.value.indexOf(step.value) - 1] ?? 1
  }

  const stoneSizeOfGrade = () =>
    useGradeStore().getGrades.find(({ strengthNo }) => strengthNo === values.strengthNo)?.maximumSize
  function strengthChanged(): void {
    values.stoneSpecification = stoneSizeOfGrade() || values.stoneSpecification
    isNewPart()
  }

  const featuresOf = ({ prdTaskCharacteristic }: Pick<OrderStageForm, 'prdTaskCharacteristic'>) =>
    FeatureFormatter.getFeatureShowString(useFeatureStore().getFeatures, prdTaskCharacteristic) || '无'

  const input = computed<GuideInput>(() => ({
    form: values,
    stages: stages.value,
    project,
    role: inputs.role,
    grades: useGradeStore().getGrades,
    orders: orders.value,
    sequence: sequence.value,
  }))

  return reactive({
    option,
    project,
    step,
    isLast,
    values,
    fields,
    input,
    state,
    loadSubject,
    isModifying: !isNew,
    isPouring: computed(() => isPumped(values)),
    isShowTagIfArrearage: computed(
      () => inputs.role === 'customer' && settings.value['app-order-show-tag-if-arrearage'] && project?.ifArrearage,
    ),
    scheduleRemind: computed(() => (wasOver.value ? '预约时间必须是未来时间，系统已自动为您调整到第二天' : '')),
    minDate: inputs.minDate,

    pourWays: computed(() => {
      const codes = isClosed ? [] : useCodereferStore().getCodeReferPourWay
      return codes.map(({ code, content }) => ({ value: code, name: content }))
    }),
    stoneSizes: computed(() => {
      const sizes = useCodereferStore().getCodeReferStoneSize.map(({ content }) => content)
      return [...new Set([...sizes, stoneSizeOfGrade() ?? []].flat())].map((size) => ({
        value: size,
        name: `${size}mm`,
      }))
    }),
    slumps: computed(() =>
      [...new Set([...SLUMPS, settings.value['default-slump'] || 120, values.slump])].sort((a, b) => a - b),
    ),
    strengths: inputs.strengths,
    periods: inputs.periods,
    distances: (project?.totalDistances ?? []).map(distanceLabel),
    contacts: siteContacts(project),
    parts: computed(() => parts.value.map((part) => ({ value: part, name: part }))),
    forgetPart,

    featuresShowValue: computed(() => featuresOf(values)),
    featureChoice: computed(() => ({
      allFeatures: allFeatures.value,
      selectedFeatures: FeatureFormatter.getFeaturesSelectInfo(allFeatures.value, values.prdTaskCharacteristic),
      selectedFeaturesValue: FeatureFormatter.getFeaturesSelectValueInfo(
        allFeatures.value,
        values.prdTaskCharacteristic,
      ),
    })),
    getFeatureFromChild: inputs.chooseFeatures,

    stages,
    curStageId: current,
    mChangeOrderStage: (stage: number) => {
      if (stage !== current.value && keepStage('切换阶段失败')) stageList.show(stage)
    },
    addStage: () => {
      if (stageList.hasRoom() && keepStage('添加阶段失败')) stageList.add()
    },
    copyOrderStage: (stage: number) => {
      if (stageList.hasRoom() && keepStage('拷贝失败')) stageList.add(stage)
    },
    delOrderStage: stageList.remove,

    selectUnloadType,
    strengthChanged,
    judgePart: isNewPart,
    slumpAndErrorChanged: inputs.slumpChanged,
    checkDateValide: inputs.checkDateValide,
    judgeForm: inputs.judgeForm,
    save2stageList,
    goNext,
    goBack,

    summary: computed(() =>
      orderSummary(values, stages.value, {
        fields: fields.value,
        pourWay: funcGetPourTypeDispName(values.pourWay),
        featuresOf,
      }),
    ),
  })
}
