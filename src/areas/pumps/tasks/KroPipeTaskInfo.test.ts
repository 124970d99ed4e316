import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished } from 'vitest'
import { pathOf } from '@devserver/app'
import { useLocalServer } from '@devserver/testing'
import { dutyScheduler } from '@/common/sheets/contacts'
import { useAppStore } from '@/store/modules/app'
import { usePipeStore } from '@/store/modules/pipe'
import { signInAs, useTestStore } from '@/testing/testStore'
import KroPipeTaskInfo from './KroPipeTaskInfo.vue'

const server = useLocalServer()
useTestStore()

it('can call the plant when back online, even if its record has failed to load', async () => {
  await signInAs('pipe', server)
  const [task] = server.world.pipeTasks.rows
  if (!task) throw new Error('no pipe task')
  usePipeStore().setPipeTaskOID(task.pipeTaskID)
  // Requests that read data are repeated once.
  server.fail({ path: pathOf('TENANT_INFO_BY_TOKEN_URL'), lost: true, times: 2 })
  const page = mount(KroPipeTaskInfo)
  onTestFinished(() => page.unmount())
  await expect.poll(() => useAppStore().getSnackBar.visible).toBe(true)
  expect(dutyScheduler()).toEqual([])

  window.dispatchEvent(new Event('online'))
  await expect.poll(dutyScheduler).toMatchObject([{ role: '值班调度', mobileNo: expect.stringMatching(/\d/) }])
})
