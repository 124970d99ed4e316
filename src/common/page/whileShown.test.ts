import { expect, it } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { useShell } from '@/testing/shell'
import { closeTopLayer } from '@/util/layers'
import { whileShown } from './whileShown'

useShell()

it('covers the screen until the work is done, or the user has waited long enough', async () => {
  const ends: (() => void)[] = []
  const wait = () => whileShown('正在处理', () => new Promise<void>((end) => ends.push(end)))
  const endNext = async (waiting: Promise<void>) => {
    ends.shift()?.()
    await waiting
  }
  const covered = () => useAppStore().getIsShowLoading

  const first = wait()
  expect([covered(), closeTopLayer(), covered()]).toEqual([true, true, false])
  const second = wait()
  await endNext(first)
  expect(covered()).toBe(true)
  await endNext(second)
  expect([covered(), closeTopLayer()]).toEqual([false, false])
})
