import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import KroLoading from './KroLoading.vue'
import { LoadState } from './loadState'

useTestStore()

it('shows that data is loading again after a tap on retry', async () => {
  let finish: () => void = () => undefined
  const retry = () => new Promise<void>((resolve) => (finish = resolve))
  const notice = mount(KroLoading, { props: { loadingFlag: LoadState.failed, retry } })
  await notice.get('button').trigger('click')
  expect(notice.text()).toBe('加载中......')
  finish()
  await expect.poll(() => notice.text()).toContain('信息加载失败')
})
