import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { demoMobileNo } from '@devserver/accounts'
import { sendVcode } from '@/app/signIn'
import { readDraftParts, restoreDraftParts } from '@/app/useDraft'
import { plainField } from '@/common/form/useForm'
import { useAppStore } from '@/store/modules/app'
import { Abandoned } from '@/store/requests/context'
import { hasRunningAction, isSendingChange } from '@/store/requests/inFlight'
import { RequestError } from '@/store/requests/requestError'
import { useTestStore } from '@/testing/testStore'
import VcodeField from './VcodeField.vue'

const server = useLocalServer()
const opened = useTestStore()

beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] }))
afterEach(() => void vi.useRealTimers())

/**
 * Taps the button for a code twice. Returns a function that waits, then reads the button's label and whether the button is
 * disabled.
 */
async function request(mobileNo: string) {
  let response: Promise<unknown> | undefined
  const send = () => (response = sendVcode(mobileNo))
  const button = mount(VcodeField, {
    props: { field: plainField('验证码'), modelValue: '', send },
  }).get<HTMLButtonElement>('.kro-link')
  void button.trigger('click')
  await button.trigger('click')
  await response?.catch(() => undefined)
  await flushPromises()
  return async (wait = 0) => {
    await vi.advanceTimersByTimeAsync(wait)
    return [button.text(), button.element.disabled]
  }
}

it('sends one code however often the button is tapped, then counts down from 60 seconds', async () => {
  const state = await request(demoMobileNo('driver'))
  expect(server.requests()).toHaveLength(1)
  expect(await state()).toEqual(['60s后重新发送', true])
  expect(await state(59_000)).toEqual(['1s后重新发送', true])
  expect(await state(1000)).toEqual(['获取验证码', false])
})

it('does not count as sending the form, so that the user can still lose or keep their input', async () => {
  const response = sendVcode(demoMobileNo('driver'))
  expect([hasRunningAction(), isSendingChange()]).toEqual([true, false])
  await response
})

it('corrects the countdown after the phone has slept, and ends it if the clock is set back', async () => {
  const state = await request(demoMobileNo('driver'))
  vi.setSystemTime(Date.now() + 40_000)
  expect(await state(1000)).toEqual(['19s后重新发送', true])
  vi.setSystemTime(Date.now() - 3 * 3_600_000)
  expect(await state(1000)).toEqual(['获取验证码', false])
})

it.each([
  ['the request fails', () => Promise.reject(new RequestError('Network Error', 'vcode:'))],
  ['the number is refused', () => Promise.resolve(false)],
  ['the check of the number is abandoned', () => Promise.reject(new Abandoned())],
])('counts down when the user comes back before the response, until %s', async (_, getOutcome) => {
  let end: (outcome: unknown) => void = () => {}
  const send = () => new Promise((resolve) => (end = resolve))
  const global = { config: { errorHandler: () => undefined } }
  const mountField = () => mount(VcodeField, { props: { field: plainField('验证码'), modelValue: '', send }, global })
  const field = mountField()
  await field.get('.kro-link').trigger('click')
  const draft = readDraftParts()
  field.unmount()
  restoreDraftParts(draft)
  const button = mountField().get('.kro-link')
  expect(button.text()).toBe('60s后重新发送')
  end(getOutcome())
  await vi.advanceTimersByTimeAsync(1000)
  expect(button.text()).toBe('获取验证码')
})

it.each([
  ['a refusal', false, '此手机号暂未注册'],
  ['a lost connection', true, '网络异常,请检查网络'],
])('shows the error after %s, and allows another try', async (_, lost, text) => {
  if (lost) server.fail({ path: '/user', lost })
  const state = await request('13999999999')
  expect([...(await state()), useAppStore().snackbar.text, opened]).toEqual(['获取验证码', false, text, []])
})
