import { describe, expect, it } from 'vitest'
import { useShell } from '@/testing/shell'
import { AppBus } from '@/store/appBus'
import { callNextFunc, registerEvents, startFuncList, type StepFunction } from './engine'
import { EventNames } from './eventNames'
import { FlowTable } from './flowTable'
import { useFlow } from './useFlow'

useShell()

const { eLoginByPwd, eJudgeTenant, eEventless } = { ...EventNames, eEventless: EventNames.eSelectTenantWithPwd }
const template = FlowTable.common.loginByPwdAndJudgeTenant

function bind(steps: Partial<Record<string, StepFunction>>) {
  registerEvents(Object.entries(steps).map(([id, func]) => ({ id, func }) as Parameters<typeof registerEvents>[0][0]))
}

describe('a flow', () => {
  it('tells its end, whether it ran through, was stopped, failed inside or has an unknown step', async () => {
    const next: StepFunction = (root, flow) => callNextFunc(root, flow)
    const ends = []
    for (const second of [next, () => undefined, () => Promise.reject(new Error('inside')), undefined]) {
      bind({ [eLoginByPwd]: next, [eJudgeTenant]: second ?? undefined, [eEventless]: next })
      if (!second) bind({ [eLoginByPwd]: next })
      ends.push(await startFuncList({}, template))
    }
    const stopped = { completed: false, stoppedAt: eJudgeTenant }
    expect(ends).toEqual([{ completed: true }, stopped, stopped, stopped])
  })

  it('works on a copy of its own', async () => {
    const seen: unknown[] = []
    bind({
      [eLoginByPwd]: (_root, flow) => {
        seen.push(flow[0]?.params.phoneNumber)
        if (flow[0]) flow[0].params.phoneNumber = '138'
      },
    })
    await startFuncList({}, template)
    await startFuncList({}, template)
    expect(seen).toEqual(['', ''])
  })

  it('is over for its screen when the flows that its results started are over too', async () => {
    const order: string[] = []
    bind({
      [eLoginByPwd]: async (root, flow) => {
        flow[0]?.setParams?.(flow)
        order.push(`asked ${flow[0]?.params.phoneNumber}`)
        flow[0]?.getResult?.(flow)
        return callNextFunc(root, flow)
      },
      [eJudgeTenant]: () => undefined,
      [EventNames.eChangeTenant]: async () => {
        await new Promise((resolve) => setTimeout(resolve))
        order.push('followed')
      },
    })
    const flow = useFlow({
      params: { [eLoginByPwd]: () => ({ phoneNumber: '139' }) },
      results: { [eLoginByPwd]: () => flow.start(FlowTable.common.funcListChangeTenant) },
    })
    await flow.start(template)
    expect(order).toEqual(['asked 139', 'followed'])
  })

  it('frees its screen even when what the screen made of a result has failed', async () => {
    bind({
      [eLoginByPwd]: async (root, flow) => {
        flow[0]?.getResult?.(flow)
        flow[0]?.exceptionHandler?.(flow)
        await new Promise((resolve) => setTimeout(resolve))
        return callNextFunc(root, flow)
      },
      [eJudgeTenant]: (root, flow) => callNextFunc(root, flow),
    })
    const offline = () => Promise.reject(new Error('offline'))
    const flow = useFlow({ results: { [eLoginByPwd]: offline }, failures: { [eLoginByPwd]: offline } })
    expect(await flow.start(template)).toEqual({ completed: true })
  })

  it('without a server call runs through at once', () => {
    const ran: string[] = []
    const note: StepFunction = (root, flow) => {
      ran.push(flow[0]?.id ?? '')
      return callNextFunc(root, flow)
    }
    bind(Object.fromEntries(FlowTable.common.logout.map(({ id }) => [id, note])))
    void startFuncList({}, FlowTable.common.logout)
    expect(ran).toEqual(FlowTable.common.logout.map(({ id }) => id))
    expect(AppBus.vm).toBeDefined()
  })
})
