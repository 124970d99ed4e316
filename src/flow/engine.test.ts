import { describe, expect, it } from 'vitest'
import { useShell } from '@/testing/shell'
import { Abandoned, leaveScreen } from '@/store/requests/context'
import { callNextFunc, registerEvents, startFuncList, type StepFunction } from './engine'
import { EventNames } from './eventNames'
import { FlowTable } from './flowTable'
import { runFlow } from './runFlow'

useShell()

const { eLoginByPwd, eJudgeTenant, eEventless } = { ...EventNames, eEventless: EventNames.eSelectTenantWithPwd }
const template = FlowTable.common.loginByPwdAndJudgeTenant

describe('a flow', () => {
  it('returns the step that stopped it, failed or is unknown, and none after a complete run', async () => {
    const next: StepFunction = (root, flow) => callNextFunc(root, flow)
    const ends = []
    for (const second of [next, () => undefined, () => Promise.reject(new Error('inside')), undefined]) {
      registerEvents({ [eLoginByPwd]: next, [eJudgeTenant]: second ?? undefined, [eEventless]: next })
      if (!second) registerEvents({ [eLoginByPwd]: next })
      ends.push(await startFuncList({}, template))
    }
    const stopped = { stoppedAt: eJudgeTenant }
    expect(ends).toEqual([{}, stopped, stopped, stopped])
  })

  it('starts with fresh parameters on every run', async () => {
    const seen: unknown[] = []
    registerEvents({
      [eLoginByPwd]: (_root, flow) => {
        seen.push(flow[0]?.params.phoneNumber)
        if (flow[0]) flow[0].params.phoneNumber = '138'
      },
    })
    await startFuncList({}, template)
    await startFuncList({}, template)
    expect(seen).toEqual([undefined, undefined])
  })

  it("passes the screen's input and the results of earlier steps to each step", async () => {
    const given: unknown[] = []
    const ask: StepFunction = async (root, flow) => {
      flow[0]?.setParams?.(flow)
      const { phoneNumber, count = 0 } = flow[0]?.params ?? {}
      given.push([phoneNumber, count])
      if (flow[0]) flow[0].params.count = count + 1
      flow[0]?.getResult?.(flow)
      return callNextFunc(root, flow)
    }
    registerEvents({ [eLoginByPwd]: ask, [eJudgeTenant]: ask })
    const end = await runFlow(template, {
      loginByPwd: () => ({ phoneNumber: '139' }),
      judgeTenant: ({ count }) => ({ phoneNumber: `139${count}` }),
    })
    expect(given).toEqual([
      ['139', 0],
      ['1391', 0],
    ])
    expect(end).toMatchObject({ found: { count: 1 } })
    expect(end.stoppedAt).toBeUndefined()
  })

  it('continues if a hook of its screen throws an error', async () => {
    registerEvents({
      [eLoginByPwd]: async (root, flow) => {
        flow[0]?.getResult?.(flow)
        return callNextFunc(root, flow)
      },
      [eJudgeTenant]: (root, flow) => callNextFunc(root, flow),
    })
    const fail = () => {
      throw new Error('inside')
    }
    expect((await runFlow(template, undefined, { [eLoginByPwd]: fail })).stoppedAt).toBeUndefined()
  })

  it("ends after the user's action if the user leaves the screen, and is abandoned if it has only loaded data", async () => {
    const ran: string[] = []
    const leaveAfter = (left: string) => {
      const note: StepFunction = async (root, flow) => {
        const id = flow[0]?.id ?? ''
        ran.push(id)
        if (id === left) leaveScreen()
        if (id === left && id === EventNames.eFetchWaybillInfo) throw new Abandoned()
        return callNextFunc(root, flow)
      }
      const all = [...FlowTable.construction_manager.terminateOrder, ...FlowTable.mixer_drivers.fetchWaybillInfo]
      registerEvents(Object.fromEntries(all.map((id) => [id, note])))
    }
    leaveAfter(EventNames.eCustomerTerminateOrder)
    expect((await runFlow(FlowTable.construction_manager.terminateOrder)).stoppedAt).toBeUndefined()
    expect(ran).toEqual([EventNames.eCustomerTerminateOrder])

    leaveAfter(EventNames.eFetchWaybillInfo)
    await expect(runFlow(FlowTable.mixer_drivers.fetchWaybillInfo)).rejects.toThrow(Abandoned)
  })

  it('runs synchronously if no step calls a server', () => {
    const ran: string[] = []
    const note: StepFunction = (root, flow) => {
      ran.push(flow[0]?.id ?? '')
      return callNextFunc(root, flow)
    }
    registerEvents(Object.fromEntries(FlowTable.common.logout.map((id) => [id, note])))
    void startFuncList({}, FlowTable.common.logout)
    expect(ran).toEqual(FlowTable.common.logout)
  })
})
