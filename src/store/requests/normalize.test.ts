import { expect, it } from 'vitest'
import { getCopy } from '@/util/values'
import { restoreFormat, normalizeResponse } from './normalize'

it('normalizes a response to match the record types', () => {
  const read = normalizeResponse(
    {
      taskNo: 2405200037,
      reportCa: '100',
      distance: '5.0',
      scheduledCa: '',
      isDefault: '0',
      values: { 'cubic-amount': '12.5' },
      slump: '180±20',
      remark: '7',
      userAccount: '13800000001',
      driver: null,
      pumps: [null, { pumpNo: 3, netWeight: 'unknown' }, null],
      hours: [4, null, 6],
    },
    'order:',
  )
  expect(read).toStrictEqual({
    taskNo: '2405200037',
    reportCa: 100,
    distance: 5,
    scheduledCa: undefined,
    isDefault: 0,
    values: { 'cubic-amount': 12.5 },
    slump: '180±20',
    remark: '7',
    userAccount: '13800000001',
    driver: undefined,
    pumps: [{ pumpNo: '3', netWeight: 'unknown' }],
    hours: [4, undefined, 6],
  })
})

it('restores the format of the service, even for fields that the user has edited', () => {
  const order = normalizeResponse({ taskNo: 2405200037, distance: '5.0', reportCa: 100, driver: null }, 'order:')
  normalizeResponse({ taskNo: 'D1', distance: 5, reportCa: '100' }, 'waybill:')
  expect(restoreFormat({ ...order, distance: 7.5 }, 'order:')).toStrictEqual({
    ...{ taskNo: 2405200037, distance: '7.5', reportCa: 100, driver: null },
  })
  expect(restoreFormat([{ taskNo: 'D1' }, { taskNo: '' }], 'order:')).toStrictEqual([
    { taskNo: 'D1' },
    { taskNo: null },
  ])
})

it.each([
  [{ distance: 12.5 }, { distance: '' }],
  [{ taskNo: 2405200037 }, { taskNo: 'D1' }],
  [{ taskNo: '0012' }, { taskNo: 2405200037 }],
])('sends %o back unchanged, although the service has also sent %o', (one, other) => {
  const [read] = normalizeResponse(getCopy([one, other]), 'order:')
  expect(restoreFormat(read, 'order:')).toStrictEqual(one)
})
