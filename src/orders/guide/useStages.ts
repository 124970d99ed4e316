import { computed, ref } from 'vue'
import { useKeptRefs } from '@/app/useSavepoint'
import { tell } from '@/store/tell'
import { getCopy } from '@/util/values'
import { REPEATED_PART } from './guideFields'
import { STAGE_KEYS, type GuideForm, type OrderStageForm } from './guideForm'

const MAX_STAGES = 5

/** The parts of a pour. The form holds the values of the one that is worked on, the list those of the others. */
export function useStages(form: GuideForm) {
  const list = ref<OrderStageForm[]>([stageOf(form)])
  const current = ref(0)
  useKeptRefs('stages', { list, current }, () => list.value.length > 1)
  const stages = computed(() => list.value.map((stage, at) => (at === current.value ? stageOf(form) : stage)))

  /** Takes the place of all stages. */
  function replace(all: OrderStageForm[], at = 0): void {
    list.value = all
    load(at)
  }

  function load(at: number): void {
    current.value = at
    Object.assign(form, getCopy(list.value[at]))
  }

  function show(at: number): void {
    replace(stages.value, at)
  }

  /** The part at hand becomes the only one. */
  function keepOne(): void {
    replace([stageOf(form)])
  }

  /** A new stage is like another one, but for its part and volume. */
  function add(like = current.value): void {
    const stage = { ...stages.value[like], constructionSite: '', stageAmount: null } as OrderStageForm
    replace([...stages.value, stage], stages.value.length)
  }

  function remove(at: number): void {
    if (stages.value.length === 1) return tell('当前只有一个阶段, 无法删除')
    const next = at <= current.value ? Math.max(current.value - 1, 0) : current.value
    replace(
      stages.value.filter((_, index) => index !== at),
      next,
    )
  }

  /** The same strength for the same part would be ordered twice: the part has to be named anew. */
  function isNew(): boolean {
    const { constructionSite, strengthNo } = form
    const known = stages.value.some(
      (stage, at) =>
        at !== current.value && stage.constructionSite === constructionSite && stage.strengthNo === strengthNo,
    )
    if (known) {
      form.constructionSite = ''
      tell(REPEATED_PART)
    }
    return !known
  }

  function hasRoom(): boolean {
    const room = stages.value.length < MAX_STAGES
    if (!room) tell(`该阶段的订单创建失败, 订单总数不能超过${MAX_STAGES}`)
    return room
  }

  return { stages, current, replace, show, keepOne, add, remove, isNew, hasRoom }
}

function stageOf(form: OrderStageForm): OrderStageForm {
  return Object.fromEntries(STAGE_KEYS.map((key) => [key, form[key]])) as unknown as OrderStageForm
}
