import { expect, it } from 'vitest'
import type { MaterialReceipt } from '@/store/records/materialReceipt'
import { cardFields, receiptFields } from './receiptFields'

it('formats weights in tonnes, and estimates the return time from the duration of the trip to the plant', () => {
  const at = (time: string) => new Date(`2024-05-20T${time}:00`).getTime()
  const times = { deliveryTime: at('08:00'), estimatedArrivalTime: at('09:30'), updateTime: at('11:00') }
  const receipt = { ...times, driverName: '赵根生', netWeight: 12_500, distance: 35.456 } as MaterialReceipt
  expect(cardFields(receipt, true)).toMatchObject({
    driverName: null,
    netWeight: '12.50吨',
    returnTime: '2024-05-20 12:30',
    createTime: '',
  })
  for (const time of ['deliveryTime', 'estimatedArrivalTime', 'updateTime'])
    expect(cardFields({ ...receipt, [time]: undefined }, true)).toMatchObject({ returnTime: '' })
  expect(receiptFields(receipt)).toMatchObject({ netWeight: '12.5吨', distance: '35.46公里' })
})
