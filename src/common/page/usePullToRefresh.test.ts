import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { notify } from '@/store/notify'
import { useTestStore } from '@/testing/testStore'
import KroPullRefresh from './KroPullRefresh.vue'

useTestStore()

/**
 * Simulates a touch at the top of a list and a first movement. Returns whether the list prevents the browser's default.
 */
function preventsDefault(list: Element, right: number, down: number): boolean {
  const touch = (type: string, clientX: number, clientY: number) =>
    Object.assign(new Event(type, { cancelable: true }), { touches: [{ clientX, clientY }] })
  list.dispatchEvent(touch('touchstart', 100, 100))
  const moved = touch('touchmove', 100 + right, 100 + down)
  list.dispatchEvent(moved)
  return moved.defaultPrevented
}

it('a list handles a slow pull from the first movement, and leaves other movements to the browser', () => {
  const { element } = mount(KroPullRefresh, { props: { refresh: async () => true } })
  expect(preventsDefault(element, 0, 2)).toBe(true)
  expect(preventsDefault(element, 0, -2)).toBe(false)
  expect(preventsDefault(element, 2, 1)).toBe(false)
})

it('pulling down scrolls up first if the page around the list is scrolled down', () => {
  const page = document.createElement('div')
  const { element } = mount(KroPullRefresh, { props: { refresh: async () => true }, attachTo: page })
  page.scrollTop = 50
  expect(preventsDefault(element, 0, 2)).toBe(false)
  page.scrollTop = 0
  expect(preventsDefault(element, 0, 2)).toBe(true)
})

it('a refresh removes the error message of the previous one', () => {
  const { element } = mount(KroPullRefresh, { props: { refresh: async () => true } })
  notify('网络异常')
  preventsDefault(element, 0, 200)
  expect(useAppStore().getSnackBar.visible).toBe(true)
  element.dispatchEvent(new Event('touchend'))
  expect(useAppStore().getSnackBar.visible).toBe(false)
})
