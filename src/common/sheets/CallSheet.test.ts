import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import * as browser from '@/util/browser'
import CallSheet from './CallSheet.vue'

useTestStore()

const manager = { name: '张三', role: '施工经理', mobileNo: '1' }
const dispatcher = { name: '搅拌站', role: '值班调度', mobileNo: '2' }

function mountSheet() {
  const sheet = mount(CallSheet, { attachTo: document.body })
  onTestFinished(() => sheet.unmount())
  return sheet
}
const getLinks = () => [...document.querySelectorAll<HTMLElement>('a.entry')]
const isOpen = () => getLinks().some((link) => link.closest<HTMLElement>('[role=dialog]')?.style.display !== 'none')

it.each([
  ['closes on phones', false],
  ['stays open on desktops, where the user reads the number', true],
])('%s when the user taps a person', async (_, hasMouse) => {
  vi.spyOn(browser, 'hasMouse').mockReturnValue(hasMouse)
  void mountSheet().vm.call([dispatcher])
  await flushPromises()
  expect(isOpen()).toBe(true)
  getLinks()[0]?.click()
  await vi.waitFor(() => expect(isOpen()).toBe(hasMouse))
})

it('offers to call the dispatcher while the other people are loading', async () => {
  let finishLoading: (people: (typeof manager)[]) => void = () => undefined
  void mountSheet().vm.call([dispatcher], new Promise((resolve) => (finishLoading = resolve)))
  await flushPromises()
  expect(getLinks().map(({ textContent }) => textContent)).toEqual([expect.stringContaining('搅拌站')])
  expect(document.body.textContent).toContain('加载中')

  finishLoading([manager, dispatcher])
  await flushPromises()
  expect(getLinks()).toHaveLength(2)
  expect(document.body.textContent).not.toContain('加载中')
})
