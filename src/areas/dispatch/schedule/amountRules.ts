import { atLeast, atMost, notZero, type Rule } from '@/common/form/rules'

/** Validation rules for a volume or a speed. A 0 from the order counts as missing. */
export function amountRules(name: string, max: number, unit: '方' | '方/小时'): Rule<number | null>[] {
  return [
    notZero(`${name}不能为空`),
    atMost(max, `${name}不能超过${max}${unit}`),
    atLeast(1, `${name}不能小于1${unit}`),
  ]
}
