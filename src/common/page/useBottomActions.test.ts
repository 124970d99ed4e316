import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent, ref } from 'vue'
import KroBottomBtn from '@/app/bars/KroBottomBtn.vue'
import { useScreen } from '@/app/useScreen'
import { PUMP_TASK_BUTTONS } from '@/config/vocabulary/bottomButtons'
import type { PumpTaskState } from '@/config/vocabulary/pumpTasks'
import { useAppStore } from '@/store/modules/app'
import { notify } from '@/store/notify'
import { useTestStore } from '@/testing/testStore'
import { useBottomActions } from './useBottomActions'

useTestStore()

it('disables all buttons while an action is running, even if the state changes, and enables them after a failure', async () => {
  const state = ref<PumpTaskState>('ppts_new')
  const replies: (() => void)[] = []
  const finish = vi.fn(() => new Promise<void>((_, reject) => replies.push(() => reject(new Error('refused')))))
  const locate = vi.fn()
  const component = defineComponent({
    components: { KroBottomBtn },
    setup() {
      const bottomButtons = useBottomActions(
        { 定位: locate, 泵送就绪: finish, 完成任务: finish },
        () => PUMP_TASK_BUTTONS[state.value],
      )
      useScreen(() => ({ title: '泵送任务', bottomButtons: bottomButtons.value }))
    },
    template: '<KroBottomBtn />',
  })
  const screen = mount(component, { global: { config: { errorHandler: () => undefined } } })
  const titles = () => screen.findAll('button').map((button) => button.text())
  const tap = (title: string) => screen.findAll('button')[titles().indexOf(title)]?.trigger('click')

  expect(titles()).toEqual(['电话', '定位', '泵送就绪'])
  void tap('泵送就绪')
  void tap('泵送就绪')
  void tap('定位')
  await flushPromises()
  state.value = 'ppts_executing'
  await flushPromises()
  expect(screen.findAll('button').every((button) => button.element.disabled)).toBe(true)
  expect([finish.mock.calls.length, locate.mock.calls.length]).toEqual([1, 0])

  replies[0]?.()
  await flushPromises()
  await tap('定位')
  expect(locate).toHaveBeenCalledTimes(1)
})

it('removes an error message when the user tries again, but keeps a success message', async () => {
  const buttons = useBottomActions({ 完成任务: () => undefined }, undefined)
  notify('完成任务失败')
  buttons.value[0]?.func?.(undefined)
  expect(useAppStore().getSnackBar.visible).toBe(false)
  notify('已保存草稿', 'success')
  await flushPromises()
  buttons.value[0]?.func?.(undefined)
  expect(useAppStore().getSnackBar.visible).toBe(true)
})
