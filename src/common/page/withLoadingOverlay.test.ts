import { expect, it } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useShell } from '@/testing/shell'
import { withLoadingOverlay } from './withLoadingOverlay'

useShell()

it('covers the screen until the latest task is done', async () => {
  const ends: (() => void)[] = []
  const wait = () => withLoadingOverlay('正在处理', () => new Promise<void>((end) => ends.push(end)))
  const covered = () => useAppStore().getIsShowLoading

  const first = wait()
  expect(covered()).toBe(true)
  const second = wait()
  ends[0]?.()
  await first
  expect(covered()).toBe(true)
  ends[1]?.()
  await second
  expect(covered()).toBe(false)
})
