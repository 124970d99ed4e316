import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import type { PumpTask } from '@devserver/world/plantTypes'
import { useAppStore } from '@/store/modules/app'
import { usePipeStore } from '@/store/modules/pipe'
import { usePumpStore } from '@/store/modules/pump'
import { leaveScreen } from '@/store/requests/context'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import KroPipeTaskInfo from './KroPipeTaskInfo.vue'
import KroPumpTaskInfo from './KroPumpTaskInfo.vue'

vi.mock('@/ui/alert')
const server = useLocalServer()
useTestStore()

const daysFromNow = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString()

async function openTask(fields: Partial<PumpTask>) {
  await signInAs('pump', server)
  const [task] = server.world.pumpTasks.rows
  if (!task) throw new Error('no pump task')
  Object.assign(task, { state: 'ppts_new', ...fields })
  usePumpStore().setPumpTaskOID(task.pumpTaskID)
  const page = mount(KroPumpTaskInfo)
  onTestFinished(() => page.unmount())
  await expect.poll(() => page.text()).toContain(task.pumpTaskNo)
  const tap = async (name: string) => {
    await useAppStore()
      .getBottomBtn.find(({ title }) => title === name)
      ?.func?.(undefined)
    await flushPromises()
  }
  return { task, page, tap }
}

it.each([
  ['yesterday', -1, 0, 'ppts_executing'],
  ['tomorrow', 1, 1, 'ppts_new'],
])('asks before starting a task only if it is planned for a later day: %s', async (_, days, questions, state) => {
  vi.mocked(askUser).mockClear()
  const { task, tap } = await openTask({ arrangeTime: daysFromNow(days) })
  await tap('泵送就绪')
  expect(askUser).toHaveBeenCalledTimes(questions)
  expect(task.state).toBe(state)
})

it('does not start or finish a task that the dispatcher has just changed', async () => {
  vi.mocked(askUser).mockResolvedValue(true)
  const { task, tap, page } = await openTask({ arrangeTime: daysFromNow(0) })
  task.arrangeTime = daysFromNow(1)
  await tap('泵送就绪')
  expect([task.state, useAppStore().getSnackBar.text]).toEqual([
    'ppts_new',
    `任务${task.pumpTaskNo}已变更，请核对后再提交`,
  ])
  await tap('泵送就绪')
  expect(task.state).toBe('ppts_executing')
  page.unmount()

  const finishing = await openTask({ state: 'ppts_executing', scheduledCa: 60 })
  finishing.task.scheduledCa = 80
  await finishing.tap('完成任务')
  expect(finishing.task.state).toBe('ppts_executing')
  expect(finishing.page.text()).toContain('80方（原')
})

it('finishes a task even if the crew goes back before the app has checked it', async () => {
  vi.mocked(askUser).mockImplementation(async () => {
    leaveScreen()
    return true
  })
  const { task, tap } = await openTask({ state: 'ppts_executing' })
  await tap('完成任务')
  expect(task.state).toBe('ppts_done')
})

it('shows that a task is cancelled', async () => {
  const { page } = await openTask({ state: 'ppts_cancelled' })
  expect(page.text()).toContain('已取消')

  const [pipeTask] = server.world.pipeTasks.rows
  Object.assign(pipeTask ?? {}, { state: 'ppts_cancelled' })
  usePipeStore().setPipeTaskOID(pipeTask?.pipeTaskID ?? '')
  const pipePage = mount(KroPipeTaskInfo)
  onTestFinished(() => pipePage.unmount())
  await expect.poll(() => pipePage.text()).toContain('已取消')
})
