import { expect, it } from 'vitest'
import { AppBus } from '@/store/appBus'
import { Abandoned } from '@/store/requests/context'
import { useTestStore } from '@/testing/testStore'
import { registerEvents, startFuncList } from '../engine'
import { EventNames } from '../eventNames'
import type { Flow } from '../types'
import { step, STOP } from './step'

useTestStore()

type Options = Parameters<typeof step>[0]

/** Runs a flow of this step and another one. Returns the calls of the screen's hooks and of the next step, in order. */
async function run(options: Options): Promise<string[]> {
  const calls: string[] = []
  registerEvents({
    [EventNames.eModifyOrder]: step(options),
    [EventNames.eRouterBack]: () => void calls.push('next step'),
  })
  const screen = {
    mSetParams: (flow: Flow) => (calls.push('input'), flow),
    mGetResult: (flow: Flow) => (calls.push(`result ${flow[0]?.params.loadingFlag}`), flow),
    mExceptionHandler: () => void calls.push('exception'),
  }
  await startFuncList(screen, [EventNames.eModifyOrder, EventNames.eRouterBack]).catch((error) =>
    expect(error).toBeInstanceOf(Abandoned),
  )
  return calls
}

it.each<[Options['onFailure'], string[]]>([
  ['end', []],
  ['endWithResult', ['result 2']],
  ['endWithException', ['exception']],
  ['continueWithResult', ['result 2', 'next step']],
  ['continueWithException', ['exception', 'next step']],
  ['continue', ['next step']],
])('applies the policy "%s" after a failure', async (onFailure, calls) => {
  const handleFailure: Options['handleFailure'] = (params) => (params.loadingFlag = 2)
  const createFailingStep = (error: Error): Options => ({ onFailure, handleFailure, run: () => Promise.reject(error) })

  expect(await run(createFailingStep(new Error('refused')))).toEqual(['input', ...calls])
  expect(await run(createFailingStep(new Abandoned()))).toEqual(['input'])
})

it('returns the result and runs the next step after a success, unless the step ends the flow', async () => {
  expect(await run({ onFailure: 'end', run: (_, params) => (params.loadingFlag = 1) })).toEqual([
    'input',
    'result 1',
    'next step',
  ])
  expect(await run({ onFailure: 'end', run: () => STOP })).toEqual(['input'])
})

it('runs without a flow', async () => {
  let done = false
  await step({ onFailure: 'endWithResult', run: () => (done = true) })(AppBus.vm)
  expect(done).toBe(true)
})
