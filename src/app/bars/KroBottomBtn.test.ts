import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useTestStore } from '@/testing/testStore'
import KroBottomBtn from './KroBottomBtn.vue'

useTestStore()
beforeEach(() => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
})

const showButtons = (...titles: string[]) => useAppStore().setBottomBtn({ value: titles.map((title) => ({ title })) })

it('ignores taps on a button that replaces another one until the user has paused, but for two seconds at most', async () => {
  showButtons('开始任务')
  const bar = mount(KroBottomBtn)
  const wait = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time)
    return bar.classes('just-changed')
  }
  expect(await wait(0)).toBe(true)
  expect(await wait(400)).toBe(false)

  showButtons('完成任务')
  expect(await wait(600)).toBe(true)
  await bar.trigger('pointerdown')
  expect(await wait(600)).toBe(true)
  expect(await wait(250)).toBe(false)
  await bar.trigger('pointerdown')
  expect(await wait(0)).toBe(false)

  showButtons('电话')
  for (let time = 0; time < 2000; time += 400) {
    await wait(400)
    await bar.trigger('pointerdown')
  }
  expect(await wait(400)).toBe(false)
})
