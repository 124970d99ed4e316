import { computed, ref } from 'vue'
import { notify } from '@/store/notify'
import { getCopy } from '@/util/values'
import { REPEATED_PART } from './guideFields'
import { STAGE_KEYS, type GuideForm, type OrderStageForm } from './guideForm'

const MAX_STAGES = 5

/**
 * Manages the stages of a pour. The form contains the current stage, whose entry in `list` may be outdated. `stages` is
 * always up to date.
 */
export function useStages(form: GuideForm) {
  const list = ref<OrderStageForm[]>([stageOf(form)])
  const current = ref(0)
  const stages = computed(() => list.value.map((stage, index) => (index === current.value ? stageOf(form) : stage)))

  /** Replaces all stages, and shows one of them in the form. */
  function replace(all: OrderStageForm[], index = 0): void {
    list.value = all
    copyToForm(index)
  }

  function copyToForm(index: number): void {
    current.value = index
    Object.assign(form, getCopy(list.value[index]))
  }

  function show(index: number): void {
    replace(stages.value, index)
  }

  /** Returns the stages for which the user has entered a part or a volume, except the current one. */
  function getFilledOthers(): OrderStageForm[] {
    return list.value.filter(
      ({ constructionSite, stageAmount }, index) => index !== current.value && (constructionSite || stageAmount),
    )
  }

  /** Removes all stages except the current one. */
  function removeOthers(): void {
    replace([stageOf(form)])
  }

  /** Adds a stage like another one, but without its part and volume. */
  function add(source = current.value): void {
    const stage = { ...stages.value[source], constructionSite: '', stageAmount: null } as OrderStageForm
    replace([...stages.value, stage], stages.value.length)
  }

  function remove(index: number): void {
    if (stages.value.length === 1) return notify('当前只有一个阶段, 无法删除')
    const next = index <= current.value ? Math.max(current.value - 1, 0) : current.value
    replace(
      stages.value.filter((_, other) => other !== index),
      next,
    )
  }

  /**
   * Returns whether the part is new. Clears it if another stage has the same part and strength, to avoid a duplicate
   * order.
   */
  function requireNewPart(): boolean {
    const { constructionSite, strengthNo } = form
    const isDuplicate = stages.value.some(
      (stage, index) =>
        index !== current.value && stage.constructionSite === constructionSite && stage.strengthNo === strengthNo,
    )
    if (isDuplicate) {
      form.constructionSite = ''
      notify(REPEATED_PART)
    }
    return !isDuplicate
  }

  function canAddStage(): boolean {
    const hasRoom = stages.value.length < MAX_STAGES
    if (!hasRoom) notify(`该阶段的订单创建失败, 订单总数不能超过${MAX_STAGES}`)
    return hasRoom
  }

  return {
    list,
    stages,
    current,
    replace,
    show,
    getFilledOthers,
    removeOthers,
    add,
    remove,
    requireNewPart,
    canAddStage,
  }
}

function stageOf(form: OrderStageForm): OrderStageForm {
  return Object.fromEntries(STAGE_KEYS.map((key) => [key, form[key]])) as unknown as OrderStageForm
}
