import { expect, test } from 'vitest'
import type { TicketDictionary } from '@/store/records/materialReceipt'
import { readTicket } from './ticket'

const dictionary: TicketDictionary = {
  dictionary: { title: { key: '送货单' }, car: { key: '车牌' }, no: { key: '单号' }, gross: { key: '毛重' } },
  tare: { tare: { key: '皮重' } },
  net: { net: { key: '净重' }, second: { key: '实重' } },
  gross: { gross: { key: '毛重' } },
}
const fieldsOf = (...lines: string[]) => readTicket(lines, dictionary).fields

test.each<[string, string[], Record<string, string>]>([
  [
    'weights from the lines after their labels',
    ['云石建材', '车牌:浙A12345', '毛重', '4935', '皮重', '1675', '净重', '3260'],
    { title: '云石建材', car: '浙A12345', gross: '49.35', tare: '16.75', net: '32.6' },
  ],
  [
    'a text from the line after its label, and none if there is no such line',
    ['送货单', '车牌:', ':浙A1', '单号'],
    { title: '送货单', car: '浙A1' },
  ],
  ['kilograms as tonnes', ['a', '皮重', '16750'], { title: 'a', tare: '16.75' }],
  ['a weight whose decimal point is in the wrong place', ['a', '皮重', '167.5'], { title: 'a', tare: '16.75' }],
  ['tonnes without a change', ['a', '皮重', '16.750'], { title: 'a', tare: '16.750' }],
  [
    'a weight without its unit if the label has a line of its own',
    ['a', '皮重', '1675公斤'],
    { title: 'a', tare: '16.75' },
  ],
  [
    'a weight with its unit if the label has more text in its line',
    ['a', '皮重吨', '16.75吨'],
    { title: 'a', tare: '16.75吨' },
  ],
  ['no weight if no number is plausible', ['a', '皮重', '86,10', '1', '100000'], { title: 'a' }],
  // The numbers belong to the net, gross and tare weight, whatever the order of the labels in their line.
  [
    'three numbers that the recognition has joined',
    ['a', '毛重皮重净重', '16.7586.1069.35'],
    { title: 'a', net: '16.75', gross: '86.10', tare: '69.35' },
  ],
  [
    'three joined numbers of which the last is shorter',
    ['a', '毛重皮重净重', '16.7586.1069.3'],
    { title: 'a', net: '16.75', gross: '86.10', tare: '69.3' },
  ],
])('reads %s', (_case, lines, fields) => expect(fieldsOf(...lines)).toEqual(fields))

test('returns no fields for a picture without text', () => expect(fieldsOf()).toEqual({}))
