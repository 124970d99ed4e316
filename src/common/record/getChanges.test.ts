import { expect, it } from 'vitest'
import { getRowChanges } from './getChanges'

it('lists changed fields of rows, and only the first field of added and removed rows', () => {
  const row = (sid: string, quantity: number, water?: number) => ({ sid, quantity, water })
  const before = [row('sand', 800, 5), row('stone', 1000, 0), row('slag', 20, 1)]
  const now = [row('flyash', 100, 2), row('stone', 1000), row('sand', 800, 6)]
  expect(getRowChanges({ quantity: '用量', water: '含水%' }, before, now, ({ sid }) => sid)).toEqual([
    { title: 'flyash用量', now: 100, before: undefined },
    { title: 'sand含水%', now: 6, before: 5 },
    { title: 'slag用量', now: undefined, before: 20 },
  ])
})
