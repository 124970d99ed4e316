import { expect, it } from 'vitest'
import { AppBus } from '@/store/appBus'
import { Abandoned } from '@/store/requests/context'
import { useShell } from '@/testing/shell'
import { registerEvents, startFuncList } from '../engine'
import { EventNames } from '../eventNames'
import type { Flow } from '../types'
import { step, STOP } from './step'

useShell()

type Plan = Parameters<typeof step>[0]

/** Runs the step and a second one after it. Returns the calls to the screen and the second step, in order. */
async function run(plan: Plan): Promise<string[]> {
  const heard: string[] = []
  registerEvents({
    [EventNames.eModifyOrder]: step(plan),
    [EventNames.eRouterBack]: () => void heard.push('next step'),
  })
  const screen = {
    mSetParams: (running: Flow) => (heard.push('asked'), running),
    mGetResult: (running: Flow) => (heard.push(`result ${running[0]?.params.loadingFlag}`), running),
    mExceptionHandler: () => void heard.push('exception'),
  }
  await startFuncList(screen, [EventNames.eModifyOrder, EventNames.eRouterBack]).catch((error) =>
    expect(error).toBeInstanceOf(Abandoned),
  )
  return heard
}

it.each<[Plan['onFailure'], string[]]>([
  ['end', []],
  ['endAndReport', ['result 2']],
  ['endAndHandOver', ['exception']],
  ['reportAndCarryOn', ['result 2', 'next step']],
  ['handOverAndCarryOn', ['exception', 'next step']],
  ['carryOn', ['next step']],
])('follows the policy %s after a failure', async (onFailure, heard) => {
  const failed: Plan['failed'] = (params) => (params.loadingFlag = 2)
  const failing = (error: Error): Plan => ({ onFailure, failed, act: () => Promise.reject(error) })

  expect(await run(failing(new Error('refused')))).toEqual(['asked', ...heard])
  expect(await run(failing(new Abandoned()))).toEqual(['asked'])
})

it('returns the result and continues after a success, unless the step ends the flow', async () => {
  expect(await run({ onFailure: 'end', act: (_, params) => (params.loadingFlag = 1) })).toEqual([
    'asked',
    'result 1',
    'next step',
  ])
  expect(await run({ onFailure: 'end', act: () => STOP })).toEqual(['asked'])
})

it('runs without a flow', async () => {
  let done = false
  await step({ onFailure: 'endAndReport', act: () => (done = true) })(AppBus.vm)
  expect(done).toBe(true)
})
