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

it('ignores taps on a button that replaces another one until the user has paused', async () => {
  showButtons('开始任务')
  const bar = mount(KroBottomBtn)
  const wait = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time)
    return bar.classes('just-changed')
  }
  expect(await wait(0)).toBe(true)
  expect(await wait(400)).toBe(false)

  showButtons('完成任务')
  for (let taps = 0; taps < 5; taps += 1) {
    expect(await wait(600)).toBe(true)
    await bar.trigger('pointerdown')
  }
  expect(await wait(850)).toBe(false)
  await bar.trigger('pointerdown')
  expect(await wait(0)).toBe(false)
})
