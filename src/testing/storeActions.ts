import { expect, it } from 'vitest'
import type { DemoRole } from '@devserver/accounts'
import type { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { signInAs } from './shell'

/** A test of a store action that sends one request, and stores or returns the response. */
export interface StoreActionCase {
  name: string
  /** The role that runs the action, if it is not the role of the whole table. */
  as?: DemoRole
  act: () => Promise<unknown>
  /** The expected request: method, gateway and path, then the data in the query or the body. */
  expectedRequest: [address: string, sent?: object]
  /** A function that reads a value from the store after the action, and the expected value. */
  gives?: [() => unknown, unknown]
  /** The server's error message, and the text that the user sees; undefined if the caller informs the user. */
  refused?: [serverMessage: string, shownText: string | undefined]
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
  it.each(actions)('$name', async ({ as = role, act, expectedRequest: [address, sent = {}], gives, refused }) => {
    await signInAs(as, server)

    await act()
    const [{ method, gateway = '', path = '', query, body } = {}] = server.requests()
    expect(`${method} ${gateway}${path}`).toBe(address)
    expect({ ...query, ...body }).toEqual(sent)
    if (gives) expect(gives[0]()).toEqual(gives[1])

    const [serverMessage, expectedText] = refused ?? ['out of order', 'out of order']
    server.fail({ path: (gateway && `/${gateway}`) + path, message: serverMessage })
    await expect(act()).rejects.toThrow()
    const { visible, text } = useAppStore().snackbar
    expect(visible ? text : undefined).toBe(expectedText)
    if (gives) expect(gives[0]()).toEqual(gives[1])
  })
}
