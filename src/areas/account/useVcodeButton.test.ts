import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { demoMobileNo } from '@devserver/accounts'
import { sendVcode } from '@/app/signIn'
import { useAppStore } from '@/store/modules/app'
import { useShell } from '@/testing/shell'
import { useVcodeButton } from './useVcodeButton'

const server = useLocalServer()
const opened = useShell()

beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] }))
afterEach(() => void vi.useRealTimers())

function button(mobileNo: string) {
  let made: ReturnType<typeof useVcodeButton> | undefined
  const host = mount({ setup: () => void (made = useVcodeButton(() => sendVcode(mobileNo))), render: () => null })
  if (!made) throw new Error('no button')
  return { ...made, host }
}

it('counts down from 60 after a code was sent, once however often it is tapped', async () => {
  const { label, locked, requestCode } = button(demoMobileNo('driver'))
  await Promise.all([requestCode(), requestCode()])
  expect(server.requests()).toHaveLength(1)
  expect([label.value, locked.value]).toEqual(['60s后重新发送', true])
  vi.advanceTimersByTime(59_000)
  expect([label.value, locked.value]).toEqual(['1s后重新发送', true])
  vi.advanceTimersByTime(1000)
  expect([label.value, locked.value]).toEqual(['获取验证码', false])
})

it('catches up with the clock after the phone has slept, and waits for no clock that was put right', async () => {
  const { label, requestCode } = button(demoMobileNo('driver'))
  await requestCode()
  vi.setSystemTime(Date.now() + 40_000)
  vi.advanceTimersByTime(1000)
  expect(label.value).toBe('19s后重新发送')
  vi.setSystemTime(Date.now() - 3 * 3_600_000)
  vi.advanceTimersByTime(1000)
  expect(label.value).toBe('获取验证码')
})

it.each([
  ['a refusal', false, '此手机号暂未注册'],
  ['a lost connection', true, '网络异常,请检查网络'],
])('says why after %s, and stays ready on its screen', async (_, lost, text) => {
  if (lost) server.fail({ path: '/user', lost })
  const { label, locked, requestCode } = button('13999999999')
  await requestCode()
  expect([label.value, locked.value, useAppStore().snackbar.text, opened]).toEqual(['获取验证码', false, text, []])
})
