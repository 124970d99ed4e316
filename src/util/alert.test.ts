import { afterEach, expect, it, vi } from 'vitest'
import { closeAlert, showAlert, showNotice } from './alert'

const shown = () => [...document.querySelectorAll('.van-dialog__header')].map(({ textContent }) => textContent)
const settle = () => new Promise((resolve) => setTimeout(resolve, 50))

afterEach(() => {
  document.body.innerHTML = ''
  vi.doUnmock('vant/es/dialog')
  vi.unstubAllGlobals()
  vi.resetModules()
})

it('a notice that was closed while its code was on its way does not come up', async () => {
  void showNotice('正在下载')
  closeAlert()
  await settle()
  expect(shown()).toEqual([])

  showAlert({ title: '访问搅拌站' })
  await vi.waitFor(() => expect(shown()).toEqual(['访问搅拌站']))
})

it('a question whose dialog gives way to another counts as answered with no', async () => {
  const alerts = await import('./alert')
  const answer = alerts.askUser('选择视频大小')
  await vi.waitFor(() => expect(shown()).toEqual(['选择视频大小']))
  alerts.showAlert({ title: '自动更新', closesAfter: 1500 })
  await expect(answer).resolves.toBe(false)
})

it('an alert whose code cannot be loaded is shown by the browser', async () => {
  vi.doMock('vant/es/dialog', () => Promise.reject(new Error('offline')))
  const heard = vi.fn()
  vi.stubGlobal('alert', heard)
  const offline = await import('./alert')
  offline.showAlert({ title: '访问搅拌站', message: '不能访问' })
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith('访问搅拌站\n不能访问'))
})
