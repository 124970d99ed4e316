import type { IncomingMessage, ServerResponse } from 'node:http'
import { expect, it, vi } from 'vitest'
import { middleware } from './middleware'

it.each(['//', '//?phone=android', '/\\'])('passes the malformed URL %s on to the next handler', (url) => {
  const next = vi.fn()
  middleware({ url } as IncomingMessage, {} as ServerResponse, next)
  expect(next).toHaveBeenCalledOnce()
})
