import { expect, it } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useTestStore } from '@/testing/testStore'
import { withLoadingOverlay } from './withLoadingOverlay'

useTestStore()

it('covers the screen until the latest task is done', async () => {
  const resolvers: (() => void)[] = []
  const startTask = () => withLoadingOverlay('正在处理', () => new Promise<void>((end) => resolvers.push(end)))
  const isCovered = () => useAppStore().getIsShowLoading

  const first = startTask()
  expect(isCovered()).toBe(true)
  const second = startTask()
  resolvers[0]?.()
  await first
  expect(isCovered()).toBe(true)
  resolvers[1]?.()
  await second
  expect(isCovered()).toBe(false)
})
