import { expect, it } from 'vitest'
import type { DemoRole } from '@devserver/accounts'
import type { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { signInAs } from './testStore'

/** A test of a store action that sends one request, and stores or returns the response. */
export interface StoreActionCase {
  name: string
  /** The role that runs the action, if it is not the role of the whole table. */
  as?: DemoRole
  run: () => Promise<unknown>
  /** The expected request: method, gateway and path, then the data in the query or the body. */
  expectedRequest: [address: string, sent?: object]
  /** A function that reads a value from the store after the action, and the expected value. */
  expectedState?: [() => unknown, unknown]
  /** The server's error message, and the text that the user sees; undefined if the caller informs the user. */
  expectedError?: [serverMessage: string, shownText: string | undefined]
}

/**
 * Tests that each action sends the expected request and stores the response. After a refusal, the action must keep the
 * stored data and show the reason.
 */
export function testStoreActions(
  server: ReturnType<typeof useLocalServer>,
  role: DemoRole,
  actions: readonly StoreActionCase[],
): void {
  it.each(actions)(
    '$name',
    async ({ as = role, run, expectedRequest: [address, sent = {}], expectedState, expectedError }) => {
      await signInAs(as, server)

      await run()
      const [{ method, gateway = '', path = '', query, body } = {}] = server.requests()
      expect(`${method} ${gateway}${path}`).toBe(address)
      expect({ ...query, ...body }).toEqual(sent)
      if (expectedState) expect(expectedState[0]()).toEqual(expectedState[1])

      const [serverMessage, expectedText] = expectedError ?? ['out of order', 'out of order']
      server.fail({ path: (gateway && `/${gateway}`) + path, message: serverMessage })
      await expect(run()).rejects.toThrow()
      const { visible, text } = useAppStore().snackbar
      expect(visible ? text : undefined).toBe(expectedText)
      if (expectedState) expect(expectedState[0]()).toEqual(expectedState[1])
    },
  )
}
