import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { useTestStore } from '@/testing/testStore'
import type { RouteName } from '@/config/routeNames'
import { useAppStore } from '@/store/modules/app'
import { clearError, notify } from '@/store/notify'
import { navigation } from '../navigation'
import KroSnackBar from './KroSnackBar.vue'

const canGoForward = vi.hoisted(() => vi.fn(() => false))
vi.mock('../navigation', () => ({ navigation: {}, canGoForward }))
useTestStore()

it('keeps messages visible long enough to be read', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const bar = mount(KroSnackBar)
  const after = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time)
    return bar.find('[role=alert]').exists() ? bar.text() : ''
  }
  notify('订单中止成功', 'success')
  expect(await after(100)).toBe('订单中止成功')
  notify('服务端处理出错')
  expect(await after(100)).toBe('订单中止成功')
  expect(await after(1500)).toBe('服务端处理出错')
  // Another error replaces the first one at once, but the success of another action does not.
  notify('没有权限')
  expect(await after(0)).toBe('没有权限')
  notify('已签收', 'success')
  expect(await after(100)).toBe('没有权限')
  expect(await after(1500)).toBe('已签收')
  expect(await after(3000)).toBe('')

  // The user starts another action before they can have read the error.
  notify('订单中止成功', 'success')
  await after(100)
  notify('服务端处理出错')
  await after(100)
  clearError()
  notify('已签收', 'success')
  expect(await after(0)).toBe('订单中止成功')
  expect(await after(1300)).toBe('服务端处理出错')
  expect(await after(1500)).toBe('已签收')
  expect(await after(3000)).toBe('')

  // Another action starts after they have read it.
  notify('服务端处理出错')
  await after(1500)
  clearError()
  expect(await after(0)).toBe('')
  notify('没有权限')
  await after(100)
  clearError()
  expect(await after(1300)).toBe('没有权限')
  expect(await after(200)).toBe('')

  notify('没有权限')
  await after(100)
  await bar.get('[role=alert]').trigger('click')
  expect(await after(0)).toBe('')
  bar.unmount()
})

it('shows all messages in the order in which they arrive, even if they arrive together', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const bar = mount(KroSnackBar)
  notify('订单中止成功', 'success')
  notify('没有权限')
  notify('服务端处理出错')
  notify('服务端处理出错')
  notify('已签收', 'success')
  notify('网络异常')
  const texts: string[] = []
  for (let count = 0; count < 5; count += 1) {
    await vi.advanceTimersByTimeAsync(count && 1500)
    texts.push(bar.text())
  }
  expect(texts).toEqual(['订单中止成功', '没有权限', '服务端处理出错', '已签收', '网络异常'])
  bar.unmount()
})

it('shows a message with `untilTap` until the user taps, even if the app restarts', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const start = () => mount(KroSnackBar, { attachTo: document.body })
  const isShown = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time)
    return document.querySelector('[role=alert]') !== null
  }
  let bar = start()
  useAppStore().setSnackBar({ value: { visible: true, color: 'error', text: '登录已过期', untilTap: true } })
  expect(await isShown(3_600_000)).toBe(true)
  bar.unmount()
  useAppStore().$reset()
  bar = start()
  expect(bar.text()).toBe('登录已过期')

  // This tap comes too early to be a reaction to the message.
  document.body.click()
  expect(await isShown(2000)).toBe(true)
  document.body.click()
  expect(await isShown(0)).toBe(false)
  bar.unmount()
  bar = start()
  expect(await isShown(0)).toBe(false)

  // The reason for the end of a session follows its own message, and both may have to wait for an earlier one.
  notify('登录成功', 'success')
  notify('登录已过期')
  useAppStore().setSnackBar({ value: { untilTap: true } })
  expect(await isShown(5000)).toBe(true)
  document.body.click()

  // The next message disappears by itself again.
  notify('没有权限')
  expect(await isShown(2900)).toBe(true)
  expect(await isShown(200)).toBe(false)
  bar.unmount()
})

it('hides a success message when the user opens another record', async () => {
  const screen = ref<RouteName>('alterorder')
  navigation.currentRoute = () => screen.value
  const bar = mount(KroSnackBar)
  const isShownAfterOpening = async (name: RouteName) => {
    screen.value = name
    await nextTick()
    return bar.find('[role=alert]').exists()
  }
  notify('审核通过', 'success')
  // Without a tap, the app itself has opened the next screen.
  expect(await isShownAfterOpening('orderinfo')).toBe(true)
  document.body.click()
  canGoForward.mockReturnValueOnce(true)
  expect(await isShownAfterOpening('orderlist')).toBe(true)
  expect(await isShownAfterOpening('orderinfo')).toBe(false)

  notify('没有权限')
  document.body.click()
  expect(await isShownAfterOpening('alterorder')).toBe(true)
  bar.unmount()
})
