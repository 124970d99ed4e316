import { expect, it } from 'vitest'
import type { DemoRole } from '@devserver/accounts'
import type { useLocalServer } from '@devserver/testing'
import { useAppStore } from '@/store/modules/app'
import { signInAs } from './shell'

/** A store action that asks the servers once and keeps or returns the answer. */
export interface StoreActionCase {
  name: string
  /** Who runs the action, if it is not the person of the whole table. */
  as?: DemoRole
  act: () => Promise<unknown>
  /** Method, gateway and path, then the data sent in the address or the body. */
  readOnly: [address: string, sent?: object]
  /** Reads the store after the action, and what it should find there. */
  gives?: [() => unknown, unknown]
  /** The server's refusal and the text that the user reads; undefined if the caller informs the user. */
  refused?: [words: string, text: string | undefined]
}

/** Each action sends what it should, keeps the answer, and after a refusal keeps what it had and says why. */
export function testStoreActions(
  server: ReturnType<typeof useLocalServer>,
  role: DemoRole,
  actions: readonly StoreActionCase[],
): void {
  it.each(actions)('$name', async ({ as = role, act, readOnly: [address, sent = {}], gives, refused }) => {
    await signInAs(as, server)

    await act()
    const [{ method, gateway = '', path = '', query, body } = {}] = server.requests()
    expect(`${method} ${gateway}${path}`).toBe(address)
    expect({ ...query, ...body }).toEqual(sent)
    if (gives) expect(gives[0]()).toEqual(gives[1])

    const [words, text] = refused ?? ['out of order', 'out of order']
    server.fail({ path: (gateway && `/${gateway}`) + path, message: words })
    await expect(act()).rejects.toThrow()
    const { visible, text: shown } = useAppStore().snackbar
    expect(visible ? shown : undefined).toBe(text)
    if (gives) expect(gives[0]()).toEqual(gives[1])
  })
}
