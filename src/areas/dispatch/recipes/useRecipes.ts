import { computed, ref, shallowRef } from 'vue'
import { useDraftRefs } from '@/app/useDraft'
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
import { askUser, showAlert } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'
import { designChanges, plantsOf, RECIPE_TYPES, recipeBody, switchOf, withoutEmptyMortar } from './plants'
import { editDesign, getEditedLines, type EditedDesigns } from './recipe'
import { deviationOf, readTolerances, TOLERANCES } from './tolerances'

/** Entered quantities by mix design, because lines of concrete and mortar can have the same ids. */
type Typed = Partial<Record<RecipeType, EditedDesigns>>

function applyEdits(plant: PlantProportions, typed: Typed = {}): PlantProportions {
  const recipes = RECIPE_TYPES.map((type) => {
    const recipe = plant[type]
    return [type, recipe?.data ? { ...recipe, data: getEditedLines(type, recipe.data, typed[type]) } : recipe]
  })
  return { ...plant, ...Object.fromEntries(recipes) }
}

/** The mix designs of the current order, one mixing line at a time, and the laboratory's actions on them. */
export function useRecipes() {
  const orders = useOrderStore()
  const lab = useLabStore()

  const order = shallowRef<Order>()
  /** The mixing lines as the server has them, without unsaved changes. */
  const plants = shallowRef<PlantProportions[]>()
  /** Name of the selected mixing line. Its index may change after a reload. */
  const chosen = ref<string>()
  const current = computed(() =>
    Math.max(plants.value?.findIndex(({ mixerName }) => mixerName === chosen.value) ?? 0, 0),
  )
  /** Quantities entered for the selected mixing line; undefined unless it is being edited. */
  const typed = shallowRef<Typed>()
  const saved = computed(() => plants.value?.[current.value])
  const plant = computed(() => saved.value && applyEdits(saved.value, typed.value))

  const record = useRecord({
    load,
    held: () => order.value && plants.value && { order: order.value, plants: plants.value },
    known: () => order.value && { order: order.value, plants: undefined },
  })

  async function load(): Promise<void> {
    const { data } = await orders.fetchOrderByOID({ id: orders.getOrderOID })
    order.value = data
    const hasRecipes = data.state !== 'pts_proportioning'
    const recipes = hasRecipes ? await lab.fetchPrdTaskDetail({ data: { taskSid: data.taskID } }) : {}
    plants.value = plantsOf(recipes)
  }

  const tolerances = ref(TOLERANCES)
  async function loadTolerances(): Promise<void> {
    tolerances.value = readTolerances(await lab.fetchContentSysCode({ data: { codes: Object.keys(TOLERANCES) } }))
  }
  void retryUntilLoaded(loadTolerances)()

  function choose({ mixerName }: PlantProportions): void {
    if (mixerName === plant.value?.mixerName) return
    typed.value = undefined
    chosen.value = mixerName
  }

  /** Refuses to edit an enabled mix design, because the plant may be using it. */
  function mayEdit(): boolean {
    if (switchOf(plant.value)?.state !== 'ptps_disabled') return true
    showAlert({ title: '操作失败', message: '如需修改生产配方，请先停用此配方', kind: 'error', closesAfter: 2000 })
    return false
  }

  function edit(): void {
    if (!mayEdit()) return
    typed.value = {}
    chosen.value = plant.value?.mixerName
  }

  function setDesign(type: RecipeType, at: number, design: number): void {
    if (!typed.value) return
    const lines = plant.value?.[type]?.data ?? []
    typed.value = { ...typed.value, [type]: editDesign(typed.value[type], lines, at, design) }
  }

  useTrackedInput(() => typed.value)
  // After restoring a draft, show what other users have changed since.
  const seen = computed({ get: () => record.former ?? record.held, set: (known) => (record.former = known) })
  useDraftRefs('typed quantities', { typed, chosen, seen }, () => Object.keys(typed.value ?? {}).length > 0)
  const agreesTo = (title: string, question: string) =>
    confirmUnchanged(
      record,
      '配比',
      ({ plants }) => ({ saved: plants?.[current.value] }),
      () => askUser(title, question),
    )

  async function save(): Promise<void> {
    const isAsSent = snapshotTrackedInput()
    const { taskID: id, taskNo = '' } = order.value ?? {}
    if (!plant.value || !mayEdit()) return
    const changed = withoutEmptyMortar(plant.value)
    const deviation = deviationOf(changed, tolerances.value)
    if (deviation) return notify(deviation)
    const { mixerName } = changed
    if (!(await agreesTo('配比信息', `确认保存${mixerName}配比信息`))) return

    await send(changed, async (recipe) => {
      await lab.savePrdTaskPrp({ id, data: recipeBody(recipe, taskNo) })
      return recipe
    })
    // Keep input that was entered while the request was running.
    if (isAsSent()) typed.value = undefined
    showAlert({ title: '操作成功', message: `修改${mixerName}配比成功`, kind: 'success', closesAfter: 1000 })
    void record.refresh()
  }

  async function toggle(): Promise<void> {
    const shown = saved.value
    const to = switchOf(shown)
    if (!shown || !to) return
    const { mixerName } = shown
    if (!(await agreesTo('提示', `是否要${to.verb}${mixerName}配比`))) return

    try {
      await send(shown, async (recipe) => {
        await lab.updatePrdTaskState({
          id: order.value?.taskID,
          data: { sid: recipe.taskProportionSid, state: to.state },
        })
        return { ...recipe, stateName: RECIPE_STATE_NAMES[to.state] }
      })
    } finally {
      orders.refreshOrder({ id: order.value?.taskID }).catch(DebugLog.log)
    }
    showAlert({ title: '操作成功', message: `${mixerName}配比已${to.verb}`, kind: 'success', closesAfter: 2000 })
    void record.refresh()
  }

  /** Sends one mix design after the other. Accepted changes are shown even if the server refuses the next one. */
  async function send(
    recipes: PlantProportions,
    request: (recipe: PrdTaskProportion) => Promise<PrdTaskProportion>,
  ): Promise<void> {
    const at = current.value
    for (const type of RECIPE_TYPES) {
      const recipe = recipes[type]
      if (!recipe) continue
      const accepted = await request(recipe)
      plants.value = plants.value?.map((one, index) => (index === at ? { ...one, [type]: accepted } : one))
    }
  }

  const isEditing = computed(() => typed.value !== undefined)
  const changesByOthers = computed(() => {
    const former = record.former?.plants?.find(({ mixerName }) => mixerName === plant.value?.mixerName)
    return former ? designChanges(former, saved.value) : []
  })
  return { record, changesByOthers, plant, current, isEditing, choose, edit, setDesign, save, toggle }
}
