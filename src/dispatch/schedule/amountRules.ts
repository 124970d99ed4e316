import { atLeast, atMost, notZero, type Rule } from '@/common/form/rules'

/** A volume or speed under its name; a 0 that the order came with counts as none. */
export function amount(name: string, most: number, unit: '方' | '方/小时'): Rule<number | null>[] {
  return [
    notZero(`${name}不能为空`),
    atMost(most, `${name}不能超过${most}${unit}`),
    atLeast(1, `${name}不能小于1${unit}`),
  ]
}
