import { describe, expect, it } from 'vitest'
import { useTestStore } from '@/testing/testStore'
import { Abandoned, leaveScreen } from '@/store/requests/context'
import { callNextFunc, registerEvents, startFuncList, type StepFunction } from './engine'
import { EventNames } from './eventNames'
import { FlowTable } from './flowTable'
import { runFlow } from './runFlow'

useTestStore()

const { eLoginByPwd, eJudgeTenant } = EventNames
const template = FlowTable.common.loginByPwdAndJudgeTenant

describe('a flow', () => {
  it('returns no step if all have run, and otherwise the step that ended it, threw an error or has no function', async () => {
    const next: StepFunction = (root, flow) => callNextFunc(root, flow)
    const results = []
    for (const secondStep of [next, () => undefined, () => Promise.reject(new Error('inside')), undefined]) {
      registerEvents({ [eLoginByPwd]: next, [eJudgeTenant]: secondStep })
      results.push(await startFuncList({}, template))
    }
    const stopped = { stoppedAt: eJudgeTenant }
    expect(results).toEqual([{}, stopped, stopped, stopped])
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
    const inputs: unknown[] = []
    const countingStep: StepFunction = async (root, flow) => {
      flow[0]?.setParams?.(flow)
      const { phoneNumber, count = 0 } = flow[0]?.params ?? {}
      inputs.push([phoneNumber, count])
      if (flow[0]) flow[0].params.count = count + 1
      flow[0]?.getResult?.(flow)
      return callNextFunc(root, flow)
    }
    registerEvents({ [eLoginByPwd]: countingStep, [eJudgeTenant]: countingStep })
    const result = await runFlow(template, {
      loginByPwd: () => ({ phoneNumber: '139' }),
      judgeTenant: ({ count }) => ({ phoneNumber: `139${count}` }),
    })
    expect(inputs).toEqual([
      ['139', 0],
      ['1391', 0],
    ])
    expect(result).toMatchObject({ results: { count: 1 } })
    expect(result.stoppedAt).toBeUndefined()
  })

  it('continues if a hook of the screen throws an error', async () => {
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

  it("ends after the user's action if the user leaves the screen, and rejects if it has only loaded data", async () => {
    const ran: string[] = []
    const leaveAfter = (leavingStep: string) => {
      const createStep = (id: string): StepFunction => {
        const recordingStep: StepFunction = async (root, flow) => {
          ran.push(id)
          if (id === leavingStep) leaveScreen()
          if (id === leavingStep && id === EventNames.eFetchWaybillInfo) throw new Abandoned()
          return callNextFunc(root, flow)
        }
        return Object.assign(recordingStep, { isDisplayStep: id !== EventNames.eCustomerTerminateOrder })
      }
      const all = [...FlowTable.construction_manager.terminateOrder, ...FlowTable.mixer_drivers.fetchWaybillInfo]
      registerEvents(Object.fromEntries(all.map((id) => [id, createStep(id)])))
    }
    leaveAfter(EventNames.eCustomerTerminateOrder)
    expect((await runFlow(FlowTable.construction_manager.terminateOrder)).stoppedAt).toBeUndefined()
    expect(ran).toEqual([EventNames.eCustomerTerminateOrder])

    leaveAfter(EventNames.eFetchWaybillInfo)
    await expect(runFlow(FlowTable.mixer_drivers.fetchWaybillInfo)).rejects.toThrow(Abandoned)
  })

  it('runs synchronously if no step calls a server', () => {
    const ran: string[] = []
    const recordingStep: StepFunction = (root, flow) => {
      ran.push(flow[0]?.id ?? '')
      return callNextFunc(root, flow)
    }
    registerEvents(Object.fromEntries(FlowTable.common.logout.map((id) => [id, recordingStep])))
    void startFuncList({}, FlowTable.common.logout)
    expect(ran).toEqual(FlowTable.common.logout)
  })
})
