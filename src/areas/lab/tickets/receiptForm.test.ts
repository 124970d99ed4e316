import { expect, test } from 'vitest'
import { getFormError, preselectOption, receiptBody, weightsOf, type ReceiptForm } from './receiptForm'

test.each([
  [{ tareWeight: 12_340, netWeight: 20_000 }, ['32.34', '12.34', '20.00']],
  [{ grossWeight: 30_000, tareWeight: 12_000 }, ['30.00', '12.00', '18.00']],
  // These weights contradict each other.
  [{ grossWeight: 20_000, netWeight: 25_000 }, ['', '', '']],
  [{ netWeight: 25_000 }, ['', '', '25.00']],
])(
  'reads the weights of the ticket %o and calculates a single missing one',
  (check, [grossWeight, tareWeight, netWeight]) => {
    expect(weightsOf(check)).toEqual({ grossWeight, tareWeight, netWeight })
  },
)

const trucks = [{ sid: 'a' }, { sid: 'b' }, { sid: 'c' }]
test.each<[string, { sid: string; sign?: string } | undefined, string | null, { sid: string }[], string]>([
  ['the recognized truck', { sid: 'b' }, 'c', trucks, 'b'],
  ['nothing if the recognized truck is not among the options', { sid: 'x' }, 'c', trucks, ''],
  ['the truck of the last receipt if none was recognized', { sid: 'b', sign: '未识别' }, 'c', trucks, 'c'],
  ['nothing if the truck of the last receipt is no longer among the options', undefined, 'x', trucks, ''],
  ['the only truck', undefined, 'x', [{ sid: 'a' }], 'a'],
])('preselects %s', (_case, match, lastSid, entries, selected) => {
  const choice = preselectOption(entries, ({ sid }) => sid, match, lastSid)
  expect(choice.selected).toBe(selected)
  if (selected) expect(choice.options[0]?.value).toBe(selected)
  expect(choice.options).toHaveLength(entries.length)
  expect(choice.isFromLastReceipt).toBe(selected !== '' && selected === lastSid)
})

const form: ReceiptForm = {
  supplier: 's',
  customer: '湘湖',
  batchNumber: '',
  deliveryNo: '',
  car: 'c',
  transportation: 't',
  material: 'm',
  tareWeight: '12',
  grossWeight: '30',
  netWeight: '18.00',
  deliveryTime: '2024-05-20T10:00',
}

test.each<[Partial<ReceiptForm>, string | undefined]>([
  [{}, undefined],
  [{ tareWeight: '', grossWeight: '', netWeight: '0' }, undefined],
  [{ netWeight: '' }, '请填写完整'],
  [{ car: '' }, '请填写完整'],
  [{ netWeight: '17.99' }, '车辆毛重不等于车辆皮重与货物净重之和,请确认'],
  [{ grossWeight: '200.01' }, '车辆毛重输入有误'],
  [{ tareWeight: '-1' }, '车辆皮重输入有误'],
  [{ tareWeight: '', netWeight: '18吨' }, '货物净重输入有误'],
])('the validation of a receipt with %o returns: %s', (change, error) =>
  expect(getFormError({ ...form, ...change }, '138')).toBe(error),
)

test('submits weights in whole kilograms, and the estimated time of arrival', () => {
  const weights = { grossWeight: '32.34', tareWeight: '', netWeight: '32.34' }
  const body = receiptBody({ ...form, ...weights }, '138', 'uri', { distance: 10, speed: 0 })
  const deliveryTime = Date.parse('2024-05-20T02:00:00Z')
  expect(body).toMatchObject({ grossWeight: 32_340, tareWeight: 0, netWeight: 32_340, distance: 10, deliveryTime })
  // Without a reported speed, a truck needs half an hour for 10 km.
  expect(body.estimatedArrivalTime).toBe(deliveryTime + 30 * 60_000)
})
