import { expect, test } from 'vitest'
import { getFormError, offerOf, receiptBody, weightsOf, type ReceiptForm } from './receiptForm'

test.each([
  [{ tareWeight: 12_340, netWeight: 20_000 }, ['32.34', '12.34', '20.00']],
  [{ grossWeight: 30_000, tareWeight: 12_000 }, ['30.00', '12.00', '18.00']],
  [{ grossWeight: 20_000, netWeight: 25_000 }, ['', '', '']],
  [{ netWeight: 25_000 }, ['', '', '25.00']],
])('calculates the missing weights of %o', (check, [grossWeight, tareWeight, netWeight]) => {
  expect(weightsOf(check)).toEqual({ grossWeight, tareWeight, netWeight })
})

const trucks = [{ sid: 'a' }, { sid: 'b' }, { sid: 'c' }]
test.each<[string, { sid: string; sign?: string } | undefined, string | null, { sid: string }[], string]>([
  ['what was recognised', { sid: 'b' }, 'c', trucks, 'b'],
  ['nothing in place of what is not offered', { sid: 'x' }, 'c', trucks, ''],
  ['what the last receipt had', { sid: 'b', sign: '未识别' }, 'c', trucks, 'c'],
  ['nothing in place of a truck that has gone', undefined, 'x', trucks, ''],
  ['the only one', undefined, 'x', [{ sid: 'a' }], 'a'],
])('preselects %s', (_case, match, kept, entries, chosen) => {
  const offer = offerOf(entries, ({ sid }) => sid, match, kept)
  expect(offer.chosen).toBe(chosen)
  if (chosen) expect(offer.options[0]?.value).toBe(chosen)
  expect(offer.options).toHaveLength(entries.length)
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
])('the validation of a receipt with %o returns: %s', (change, fault) =>
  expect(getFormError({ ...form, ...change }, '138')).toBe(fault),
)

test('submits weights in whole kilograms, and the estimated time of arrival', () => {
  const weights = { grossWeight: '32.34', tareWeight: '', netWeight: '32.34' }
  const body = receiptBody({ ...form, ...weights }, '138', 'uri', { distance: 10, speed: 0 })
  const deliveryTime = Date.parse('2024-05-20T02:00:00Z')
  expect(body).toMatchObject({ grossWeight: 32_340, tareWeight: 0, netWeight: 32_340, distance: 10, deliveryTime })
  expect(body.estimatedArrivalTime).toBe(deliveryTime + 30 * 60_000)
})
