import { atLeast, atMost, filled, type Rule } from '@/common/form/rules'
import type { FieldSpecs } from '@/common/form/useForm'
import type { PumpCounts } from '@/store/records/order'
import { amountRules } from './amountRules'
import type { OpeningPlan } from './orderBodies'
import { mixingLineField } from './useMixingLineChoice'

const PUMPS = [
  ['truckMountedPumpCount', '汽车泵'],
  ['fixedPumpCount', '固定泵'],
  ['scTruckMountedPumpCount', '自备汽车泵'],
  ['selfContainedPumpCount', '自备固定泵'],
] as const satisfies readonly [keyof PumpCounts, string][]

export const pumpKeys = PUMPS.map(([key]) => key)

/** A pumped order needs at least one pump, of any kind. */
function pumpFields(values: PumpCounts, visible: boolean): FieldSpecs<OpeningPlan> {
  const hasPump = pumpKeys.some((key) => values[key])
  const rules = (label: string): Rule<unknown>[] => (hasPump ? [] : [() => `${label}不能为空`])
  return Object.fromEntries(PUMPS.map(([key, label]) => [key, { label, visible, rules: rules(label) }]))
}

/** Returns the fields of the plan. Time and volume are visible only if the plant lets its dispatchers plan them. */
export function planFields(values: OpeningPlan, canPlanTime: boolean, isPumped: boolean): FieldSpecs<OpeningPlan> {
  const restrictedField = { visible: canPlanTime, required: true }
  return {
    bookDate: { ...restrictedField, label: '计划开盘日期', rules: [filled('计划开盘日期不能为空')] },
    bookTime: { ...restrictedField, label: '计划开盘时间', rules: [filled('计划开盘时间不能为空')] },
    allowDelay: {
      ...restrictedField,
      label: '允许推迟',
      rules: [atMost(24, '允许推迟（小时）不能超过24小时'), atLeast(0, '允许推迟（小时）不能小于0小时')],
    },
    ecaScheduler: { ...restrictedField, label: '计划供货方量', rules: amountRules('计划供货方量', 100000, '方') },
    ecphScheduler: { label: '计划供货速度', required: true, rules: amountRules('计划速度', 120, '方/小时') },
    ...pumpFields(values, isPumped),
    pumpNote: { label: '泵车计划到场时间', visible: isPumped },
    constructionMember: { label: '施工员' },
    priority: { label: '优先级', required: true },
    rmcplants: mixingLineField,
    remark: { label: '备注' },
  }
}
