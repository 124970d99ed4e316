import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import KroPullRefresh from './KroPullRefresh.vue'

/** Touches the top of a list and moves the finger; returns whether the list keeps this first movement from the browser. */
function takes(list: Element, right: number, down: number): boolean {
  const touch = (type: string, clientX: number, clientY: number) =>
    Object.assign(new Event(type, { cancelable: true }), { touches: [{ clientX, clientY }] })
  list.dispatchEvent(touch('touchstart', 100, 100))
  const moved = touch('touchmove', 100 + right, 100 + down)
  list.dispatchEvent(moved)
  return moved.defaultPrevented
}

it('a list takes a slow pull from its first movement on, and leaves all others to the browser', () => {
  const { element } = mount(KroPullRefresh, { props: { refresh: async () => true } })
  expect(takes(element, 0, 2)).toBe(true)
  expect(takes(element, 0, -2)).toBe(false)
  expect(takes(element, 2, 1)).toBe(false)
})
