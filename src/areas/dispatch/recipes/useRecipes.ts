import { computed, ref, shallowRef } from 'vue'
import { confirmDiscard, useDraftRefs } from '@/app/useDraft'
import { snapshotTrackedInput, useTrackedInput } from '@/common/form/useTrackedInput'
import { retryUntilLoaded } from '@/common/page/retryUntilLoaded'
import { confirmUnchanged } from '@/common/record/confirmUnchanged'
import { useRecord } from '@/common/record/useRecord'
import { RECIPE_STATE_NAMES } from '@/config/vocabulary/recipes'
import { useLabStore } from '@/store/modules/lab'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import type { PlantProportions, PrdTaskProportion, RecipeType } from '@/store/records/recipe'
import { notify } from '@/store/notify'
import { captureContext } from '@/store/requests/context'
import { askUser, showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { isSame } from '@/util/values'
import {
  mixingLinesOf,
  RECIPE_TYPES,
  recipeBody,
  recipeChanges,
  toggleActionOf,
  withoutEmptyMortar,
} from './mixingLines'
import { editDesign, getEditedLines, type EditedDesigns } from './recipe'
import { getDeviationError, parseTolerances, TOLERANCES } from './tolerances'

/**
 * Quantities that the user has entered, separately for concrete and mortar, because their rows can have the same IDs.
 */
type MixingLineEdits = Partial<Record<RecipeType, EditedDesigns>>

function applyEdits(mixingLine: PlantProportions, edits: MixingLineEdits = {}): PlantProportions {
  const recipes = RECIPE_TYPES.map((type) => {
    const recipe = mixingLine[type]
    return [type, recipe?.data ? { ...recipe, data: getEditedLines(type, recipe.data, edits[type]) } : recipe]
  })
  return { ...mixingLine, ...Object.fromEntries(recipes) }
}

/** The mix designs of the current order, one mixing line at a time, and the laboratory's actions on them. */
export function useRecipes() {
  const orders = useOrderStore()
  const lab = useLabStore()

  const order = shallowRef<Order>()
  /** The mixing lines as the server has them, without unsaved changes. */
  const mixingLines = shallowRef<PlantProportions[]>()
  /** Name of the selected mixing line. Its index may change after a reload. */
  const selectedName = ref<string>()
  const selectedIndex = computed(() =>
    Math.max(mixingLines.value?.findIndex(({ mixerName }) => mixerName === selectedName.value) ?? 0, 0),
  )
  /** Quantities entered for the selected mixing line; undefined unless it is being edited. */
  const edits = shallowRef<MixingLineEdits>()
  const savedMixingLine = computed(() => mixingLines.value?.[selectedIndex.value])
  const mixingLine = computed(() => savedMixingLine.value && applyEdits(savedMixingLine.value, edits.value))

  // The property names are part of saved drafts.
  const record = useRecord({
    load,
    current: () => order.value && mixingLines.value && { order: order.value, plants: mixingLines.value },
    preview: () => order.value && { order: order.value, plants: undefined },
  })

  async function load(): Promise<void> {
    const { data } = await orders.fetchOrderByOID({ id: orders.getOrderOID })
    order.value = data
    const hasRecipes = data.state !== 'pts_proportioning'
    const recipes = hasRecipes ? await lab.fetchPrdTaskDetail({ data: { taskSid: data.taskID } }) : {}
    mixingLines.value = mixingLinesOf(recipes)
  }

  const tolerances = ref(TOLERANCES)
  async function loadTolerances(): Promise<void> {
    tolerances.value = parseTolerances(await lab.fetchContentSysCode({ data: { codes: Object.keys(TOLERANCES) } }))
  }
  void retryUntilLoaded(loadTolerances)()

  function choose({ mixerName }: PlantProportions): void {
    if (mixerName === mixingLine.value?.mixerName) return
    confirmDiscard(() => {
      edits.value = undefined
      selectedName.value = mixerName
    })
  }

  /** Shows an error and returns false if the mix designs are enabled, because the plant may be using them. */
  function checkEditable(): boolean {
    // Only enabled mix designs offer the action that disables them.
    if (toggleActionOf(mixingLine.value)?.state !== 'ptps_disabled') return true
    showAlert({ title: '操作失败', message: '如需修改生产配方，请先停用此配方', kind: 'error', closesAfter: 2000 })
    return false
  }

  function edit(): void {
    if (!checkEditable()) return
    edits.value = {}
    selectedName.value = mixingLine.value?.mixerName
  }

  function setDesignQuantity(type: RecipeType, index: number, quantity: number): void {
    if (!edits.value) return
    const [lines = [], savedLines = []] = [mixingLine, savedMixingLine].map((one) => one.value?.[type]?.data)
    const designs = editDesign(edits.value[type], lines, index, quantity)
    const otherDesigns = Object.fromEntries(Object.entries(designs).filter(([sid]) => sid !== lines[index]?.sid))
    const [linesWith, linesWithout] = [designs, otherDesigns].map((all) => getEditedLines(type, savedLines, all))
    // Leaving a field also sets its quantity. It only counts as an edit if it changes the mix design.
    edits.value = { ...edits.value, [type]: isSame(linesWith, linesWithout) ? otherDesigns : designs }
  }

  useTrackedInput(() => edits.value)
  // The record as the user has seen it. It is saved with the draft, so that the restored page can show what other users
  // have changed since.
  const seenRecord = computed({
    get: () => record.former ?? record.current,
    set: (restored) => (record.former = restored),
  })
  useDraftRefs('typed quantities', { typed: edits, chosen: selectedName, seen: seenRecord }, () =>
    Object.values(edits.value ?? {}).some((designs) => Object.keys(designs).length > 0),
  )
  const confirmAction = (
    title: string,
    question: string,
    getComparedPart: (selected?: PlantProportions) => unknown,
    readAfterLeaving?: () => Promise<{ order?: Order; plants: PlantProportions[] }>,
  ) =>
    confirmUnchanged(
      record,
      `订单${order.value?.taskNo}配比`,
      ({ plants }) => ({ saved: getComparedPart(plants?.[selectedIndex.value]) }),
      () => askUser(title, question),
      readAfterLeaving,
    )
  const getAll = (selected?: PlantProportions) => selected
  const getStates = (selected?: PlantProportions) => [
    selected?.mixerName,
    ...RECIPE_TYPES.map((type) => selected?.[type]?.stateName),
  ]

  async function save(): Promise<void> {
    const isInputUnchanged = snapshotTrackedInput()
    const { taskID: id, taskNo = '' } = order.value ?? {}
    if (!mixingLine.value || !checkEditable()) return
    const mixingLineToSave = withoutEmptyMortar(mixingLine.value)
    const deviationError = getDeviationError(mixingLineToSave, tolerances.value)
    if (deviationError) return notify(deviationError)
    const { mixerName } = mixingLineToSave
    if (!(await confirmAction('配比信息', `确认保存${mixerName}配比信息`, getAll))) return

    await send(mixingLineToSave, async (recipe) => {
      await lab.savePrdTaskPrp({ id, data: recipeBody(recipe, taskNo) })
      return recipe
    })
    // Keep input that was entered while the request was running.
    if (isInputUnchanged()) edits.value = undefined
    showAlert({ title: '操作成功', message: `修改${mixerName}配比成功`, kind: 'success', closesAfter: 1000 })
    void record.refresh()
  }

  async function toggle(): Promise<void> {
    const mixerName = savedMixingLine.value?.mixerName
    const toggleAction = toggleActionOf(savedMixingLine.value)
    const shownOrder = order.value
    if (!toggleAction || !shownOrder) return
    const { taskID: id, taskNo } = shownOrder
    const isSameScreen = captureContext({ ofScreen: true })
    async function readAfterLeaving() {
      return { order: shownOrder, plants: mixingLinesOf(await lab.readPrdTaskDetail({ data: { taskSid: id } })) }
    }
    // A mix design is often disabled because its moisture has changed, so this change must not prevent it.
    const getComparedPart = toggleAction.state === 'ptps_disabled' ? getStates : getAll
    const question = `是否要${toggleAction.verb}${mixerName}配比`
    if (!(await confirmAction('提示', question, getComparedPart, readAfterLeaving)) || !savedMixingLine.value) return

    try {
      await send(savedMixingLine.value, async (recipe) => {
        await lab.updatePrdTaskState({
          id,
          data: { sid: recipe.taskProportionSid, state: toggleAction.state },
        })
        return { ...recipe, stateName: RECIPE_STATE_NAMES[toggleAction.state] }
      })
    } finally {
      orders.refreshOrder({ id }).catch(DebugLog.log)
    }
    showAlert({
      title: '操作成功',
      message: `${isSameScreen() ? '' : `订单${taskNo}的`}${mixerName}配比已${toggleAction.verb}`,
      kind: 'success',
      closesAfter: 2000,
    })
    void record.refresh()
  }

  /** Sends one mix design after the other. Accepted changes are shown even if the server refuses the next one. */
  async function send(
    recipes: PlantProportions,
    request: (recipe: PrdTaskProportion) => Promise<PrdTaskProportion>,
  ): Promise<void> {
    const mixingLineIndex = selectedIndex.value
    for (const type of RECIPE_TYPES) {
      const recipe = recipes[type]
      if (!recipe) continue
      const accepted = await request(recipe)
      mixingLines.value = mixingLines.value?.map((one, index) =>
        index === mixingLineIndex ? { ...one, [type]: accepted } : one,
      )
    }
  }

  const isEditing = computed(() => edits.value !== undefined)
  const changesByOthers = computed(() => {
    const former = record.former?.plants?.find(({ mixerName }) => mixerName === mixingLine.value?.mixerName)
    return former ? recipeChanges(former, savedMixingLine.value) : []
  })
  return {
    record,
    changesByOthers,
    mixingLine,
    selectedIndex,
    isEditing,
    choose,
    edit,
    setDesignQuantity,
    save,
    toggle,
  }
}
