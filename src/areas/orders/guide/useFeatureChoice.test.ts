import { expect, it } from 'vitest'
import type { Feature } from '@/store/records/concrete'
import { useFeatureChoice } from './useFeatureChoice'

const features = [
  ['P6', '抗渗', ''],
  ['P8', '抗渗', ''],
  ['F100', '抗冻', ''],
  ['早强', '特殊项目', '百分比'],
  ['UEA8%', '特殊材料', ''],
  ['UEA', '特殊材料', '百分比'],
  ['聚丙烯纤维', '特殊材料', '千克/立方米'],
].map(([name = '', typeName, unit = '']): Feature => ({ featureID: name, name, typeName, unit, state: '' }))

function open(names: string[] = [], values = {}) {
  const choice = useFeatureChoice(features, names, values)
  const toggle = (title: string, option: string) => {
    const group = choice.groups.find((one) => one.title === title)
    if (group) choice.toggle(group, option)
  }
  return { ...choice, toggle }
}

it('groups the features, and separates those for which the user enters values', () => {
  expect(open().groups.map(({ title, options, custom }) => [title, options, custom])).toEqual([
    ['抗渗', ['P6', 'P8'], undefined],
    ['抗冻', ['F100'], undefined],
    ['特殊项目 - 早强', [], '早强'],
    ['特殊材料 - UEA', ['UEA8%'], 'UEA'],
    ['特殊材料 - 聚丙烯纤维', [], '聚丙烯纤维'],
  ])
})

it('selects one feature per group, and returns them in the order of selection', () => {
  const { toggle, getResult } = open()
  toggle('抗渗', 'P6')
  toggle('特殊材料 - UEA', 'UEA')
  toggle('抗冻', 'F100')
  toggle('抗渗', 'P8')
  toggle('特殊材料 - UEA', 'UEA8%')
  expect(getResult()?.names).toEqual(['P8', 'F100', 'UEA8%'])
  toggle('抗渗', 'P8')
  expect(getResult()).toEqual({ names: ['F100', 'UEA8%'], values: { F100: [0, 0], 'UEA8%': [0, 0] } })
})

it('requires the values of a selected feature, and restores them', () => {
  const first = open()
  first.toggle('特殊材料 - UEA', 'UEA')
  first.form.values['UEA 0'] = 120
  expect(first.getResult()).toBeUndefined()
  expect(first.form.fields.value['UEA 0']?.error).toBe('百分比不能大于100')
  first.form.values['UEA 0'] = 8
  first.toggle('特殊项目 - 早强', '早强')
  Object.assign(first.form.values, { '早强 0': 3, '早强 1': 70 })
  const result = first.getResult()
  expect(result).toEqual({ names: ['UEA', '早强'], values: { UEA: [8, 0], 早强: [3, 70] } })

  const reopened = open(result?.names, result?.values)
  expect(reopened.getResult()).toEqual(result)
  reopened.toggle('特殊材料 - UEA', 'UEA')
  expect(reopened.getResult()?.names).toEqual(['早强'])
})
