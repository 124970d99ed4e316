import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import QuantityText from './QuantityText.vue'

it.each([
  ['发货1628方150车', ['1,628', '150']],
  ['12月 折C30总胶:370.5', ['370.5']],
  ['3月24号 1号线发3车', ['3']],
  ['毛利:-405万元', ['-405']],
  ['中建3局2分公司最高:1205.5万元', ['1,205.5']],
  ['发货方量:8,签收方量:7.5方', ['8', '7.5']],
])('shows the quantities in "%s" in bold, but not dates and names', (text, quantities) => {
  const boldTexts = mount(QuantityText, { props: { text } }).findAll('b')
  expect(boldTexts.map((element) => element.text())).toEqual(quantities)
})
