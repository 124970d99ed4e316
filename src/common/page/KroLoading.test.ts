import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import KroLoading from './KroLoading.vue'
import { LoadState } from './loadState'

useTestStore()

it('shows that data is loading again after a tap on retry, and returns the focus if that fails', async () => {
  let finish: () => void = () => undefined
  const retry = () => new Promise<void>((resolve) => (finish = resolve))
  const notice = mount(KroLoading, { props: { loadingFlag: LoadState.failed, retry }, attachTo: document.body })
  const button = notice.get('button')
  button.element.focus()
  await button.trigger('click')
  expect(notice.text()).toContain('加载中......')
  expect(button.isVisible()).toBe(false)
  finish()
  await expect.poll(() => notice.text()).toContain('信息加载失败')
  expect(document.activeElement).toBe(button.element)
})
