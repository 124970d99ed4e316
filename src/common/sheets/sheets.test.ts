import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { callable } from './contacts'
import YesNoSheet from './YesNoSheet.vue'

it('takes a yes, a no and a closed sheet for an answer', async () => {
  const sheet = mount(YesNoSheet)
  const answerTo = async (selector: string) => {
    const answer = sheet.vm.ask('是否继续?')
    await flushPromises()
    expect(document.querySelector('[role=dialog]')?.textContent).toContain('是否继续?')
    document.querySelector<HTMLElement>(selector)?.click()
    return answer
  }
  expect(await answerTo('button:nth-of-type(2)')).toBe(true)
  expect(await answerTo('button:nth-of-type(1)')).toBe(false)
  expect(await answerTo('.van-overlay')).toBe(false)

  const left = sheet.vm.ask('是否继续?')
  sheet.unmount()
  expect(await left).toBe(false)
})

it('offers each number once, at its first place and in its last words', () => {
  const people = [
    { name: '张三', role: '施工经理', mobileNo: '1' },
    { name: '李四', role: '施工员', mobileNo: '2' },
    { name: '王五', role: '施工员', mobileNo: '' },
    { name: '张工', role: '施工员', mobileNo: '1' },
  ]
  expect(callable(people).map(({ name }) => name)).toEqual(['张工', '李四'])
})
