import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { useLocalServer } from '@devserver/testing'
import { registerEvents } from '@/flow/engine'
import { StepRegistry } from '@/flow/stepRegistry'
import { useAppStore } from '@/store/modules/app'
import { signInAs, useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import { fixedChoices, type ReportSubject } from './exceptionReport'
import ExceptionReport from './ExceptionReport.vue'

vi.mock('@/ui/alert')
const server = useLocalServer()
useTestStore()

const driverSubject: ReportSubject = {
  group: 'waybill',
  about: { taskID: 'o1' },
  ...fixedChoices({ exception: { 轮胎炸了: '供应方' }, handle: ['请求转料', '其他方案'] }),
}
const siteSubject: ReportSubject = {
  group: 'order',
  about: { taskID: 'o1' },
  handlingFirst: true,
  initialValues: { handleSelected: '取消订单' },
  choices: (handling) => ({ handle: ['取消订单'], exception: handling ? { 泵车异常: '施工方' } : undefined }),
}

function openReport(subject: ReportSubject) {
  const page = mount(ExceptionReport, { props: { subject, list: 'lastReportForOrder' } })
  onTestFinished(() => page.unmount())
  const tap = (name: string) =>
    page
      .findAll('button')
      .find((button) => button.text() === name)
      ?.trigger('click')
  const type = (label: string, text: string) => page.get(`[aria-label="${label}"]`).setValue(text)
  const getChoices = () => page.findAll('[aria-pressed=true]').map((choice) => choice.text())
  return { tap, type, getChoices }
}

it('deselects a preselected choice when the user types a text instead, but not one that they have tapped', async () => {
  const untapped = openReport(driverSubject)
  await untapped.type('其他问题', '工地大门锁着')
  expect(untapped.getChoices()).toEqual(['请求转料'])
  await untapped.type('其他请求', '派人开门')
  expect(untapped.getChoices()).toEqual([])

  const tapped = openReport(driverSubject)
  // The first tap deselects the cause.
  await tapped.tap('轮胎炸了')
  await tapped.tap('轮胎炸了')
  await tapped.tap('请求转料')
  await tapped.type('其他问题', '左后轮')
  await tapped.type('其他请求', '需要吊车')
  expect(tapped.getChoices()).toEqual(['轮胎炸了', '请求转料'])
})

it('keeps a preselected cancellation if a cause depends on it, and then asks before sending it', async () => {
  registerEvents(StepRegistry)
  await signInAs('customer', server)
  const { tap, type, getChoices } = openReport(siteSubject)
  await tap('泵车异常')
  await type('其他请求', '换一台泵车')
  expect(getChoices()).toEqual(['取消订单', '泵车异常'])

  const send = async () => {
    await useAppStore()
      .getBottomBtn.find(({ title }) => title === '发送')
      ?.func?.(undefined)
    await flushPromises()
  }
  const countReports = () => server.requests().filter(({ method }) => method === 'POST').length
  const before = countReports()
  await send()
  expect(vi.mocked(askUser).mock.calls.map(([question]) => question)).toEqual(['确定请求取消订单？'])
  expect(countReports()).toBe(before)
  await tap('取消订单')
  await send()
  expect(askUser).toHaveBeenCalledTimes(1)
  expect(countReports()).toBe(before + 1)
})
