import { reactive } from 'vue'
import { useDraft } from '@/app/useDraft'
import { moreThan, atMost, filled, type Rule } from '@/common/form/rules'
import { useForm } from '@/common/form/useForm'
import type { FeatureValues } from '@/common/orders/featureFormatter'
import type { Feature } from '@/store/records/concrete'

type Values = Record<string, FeatureValues>

/** A group of features, of which a concrete can have only one. */
interface FeatureOptionGroup {
  title: string
  options: string[]
  /** Name of the group's feature for which the user enters values. */
  custom?: string
  inputs: FeatureInput[]
}

interface FeatureInput {
  key: string
  label: string
  unit: string
  rules: Rule<unknown>[]
}

const percent = {
  label: '输入百分比',
  unit: '%',
  rules: [filled('请填写'), moreThan(0, '百分比需大于零'), atMost(100, '百分比不能大于100')],
}
const days = { label: '天数', unit: '天', rules: [filled('请填写'), moreThan(0, '天数需大于零')] }
const content = { label: '输入含量', unit: '千克/立方', rules: [filled('请填写'), moreThan(0, '含量需大于零')] }

/** Manages the selection of features by group, starting with the previous selection. */
export function useFeatureChoice(features: readonly Feature[], names: readonly string[], values: Values) {
  const groups = featureGroups(features)
  /** The selected feature of each group, in the order of selection. `toggle` says when another choice keeps its place. */
  const selected = reactive(new Map<string, string>())
  for (const name of names) {
    const feature = features.find((one) => one.name === name)
    if (feature) selected.set(groupTitle(feature), name)
  }

  const isCustom = ({ title, custom }: FeatureOptionGroup) => custom !== undefined && selected.get(title) === custom
  const initialValues = groups.flatMap(({ custom = '', inputs }) =>
    inputs.map(({ key }, index) => [key, Number(values[custom]?.[index]) || null] as const),
  )
  const form = useForm<Record<string, number | null>>(Object.fromEntries(initialValues), () =>
    Object.fromEntries(
      groups.flatMap((group) =>
        group.inputs.map(({ key, label, rules }) => [key, { label, rules, required: true, visible: isCustom(group) }]),
      ),
    ),
  )
  // The key contains the groups, so that the dialog does not use the draft before the features have loaded.
  useDraft(`features ${groups.map(({ title }) => title).join()}`, {
    read: () => [...selected],
    isFilled: () => false,
    restore(saved) {
      selected.clear()
      for (const [title, name] of saved) selected.set(title, name)
    },
  })

  function toggle({ title, custom }: FeatureOptionGroup, option: string): void {
    if (selected.get(title) === option) return void selected.delete(title)
    // Another choice in the same group keeps its place. Only in a group with a custom feature, a plain option moves to
    // the end.
    if (custom && option !== custom) selected.delete(title)
    selected.set(title, option)
  }

  /** Returns undefined while a value is missing or invalid. */
  function getResult(): { names: string[]; values: Values } | undefined {
    if (!form.validate()) return undefined
    const pairs = groups.flatMap((group): [string, FeatureValues][] => {
      const name = selected.get(group.title)
      if (!name) return []
      const [first, second] = isCustom(group) ? group.inputs.map(({ key }) => form.values[key]) : []
      return [[name, [first ?? 0, second ?? 0]]]
    })
    return { names: [...selected.values()], values: Object.fromEntries(pairs) }
  }

  return { groups, selected, isCustom, form, toggle, getResult }
}

function featureGroups(features: readonly Feature[]): FeatureOptionGroup[] {
  const groups = new Map<string, FeatureOptionGroup>()
  for (const feature of features) {
    const { name } = feature
    const title = groupTitle(feature)
    const group = groups.get(title) ?? { title, options: [], inputs: [] }
    groups.set(title, group)
    const inputs = inputsOf(feature).map((input, index) => ({ ...input, key: `${name} ${index}` }))
    if (inputs.length) Object.assign(group, { custom: name, inputs })
    else group.options.push(name)
  }
  return [...groups.values()]
}

/** Returns the title of a feature's group. Special materials that differ only in their percentage share a group. */
function groupTitle({ name, typeName = '' }: Feature): string {
  if (typeName === '特殊项目') return '特殊项目 - 早强'
  return typeName === '特殊材料' ? `特殊材料 - ${name.replace(/\d+%/, '')}` : typeName
}

function inputsOf({ name, unit }: Feature) {
  if (name === '早强') return [days, percent]
  if (unit === '百分比') return [percent]
  return unit === '千克/立方米' ? [content] : []
}
