import { expect, it } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { PUMP_TASK_BUTTONS } from '@/config/vocabulary/bottomButtons'
import { signInAs, useTestStore } from '@/testing/testStore'
import { getTaskButtons } from './getTaskButtons'

const server = useLocalServer()
useTestStore()

it('shows the buttons that start or finish a task only to its crew', async () => {
  const getTitles = (state: 'ppts_new' | 'ppts_executing') =>
    getTaskButtons('pump', PUMP_TASK_BUTTONS[state])?.map(({ title }) => title)
  await signInAs('pump', server)
  expect(getTitles('ppts_new')).toContain('泵送就绪')
  expect(getTitles('ppts_executing')).toContain('完成任务')

  await signInAs('scheduler', server)
  expect(getTitles('ppts_new')).toEqual(['电话', '定位', '异常反馈'])
  expect(getTitles('ppts_executing')).toEqual(['电话', '定位', '异常反馈'])
})
