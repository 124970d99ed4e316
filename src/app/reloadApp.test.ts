import { expect, it, onTestFinished, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { Abandoned, leaveScreen } from '@/store/requests/context'
import { useTestStore } from '@/testing/testStore'
import { reloadCurrentScreen } from './reloadApp'

useTestStore()

it.each([
  ['shows an error', false, '网络异常,请检查网络'],
  ['shows no error if the user has left the screen', true, ''],
])('when a chunk has failed to load and the server is unreachable, %s', async (_, leaves, error) => {
  const fetchPage = vi.spyOn(window, 'fetch').mockImplementation(() => {
    if (leaves) leaveScreen()
    return Promise.reject(new TypeError('Failed to fetch'))
  })
  onTestFinished(() => fetchPage.mockRestore())
  const outcome = await reloadCurrentScreen().catch((reason: unknown) => reason)
  expect(outcome instanceof Abandoned).toBe(leaves)
  const { visible, text } = useAppStore().snackbar
  expect(visible ? text : '').toBe(error)
})
