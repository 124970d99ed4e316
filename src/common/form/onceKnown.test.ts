import { expect, it, vi } from 'vitest'
import { RequestError } from '@/store/requests/requestError'
import { onceKnown } from './onceKnown'

it('asks again for lost answers alone, and does without what is refused', async () => {
  const refused = vi.fn().mockRejectedValue(new RequestError('refused', '', { status: 403, statusText: '', data: '' }))
  const lost = vi.fn().mockRejectedValueOnce(new RequestError('Network Error', '')).mockResolvedValue([])
  const known = onceKnown(refused, lost)
  await expect(known()).rejects.toThrow('Network Error')
  await known()
  await known()
  expect([refused, lost].map(({ mock }) => mock.calls.length)).toEqual([1, 2])
})
