import { expect, it } from 'vitest'
import { addSignature } from './payment'

it('signs the fields sorted by name, followed by the key', () => {
  // The example from the payment service's documentation.
  const order = {
    appid: 'wxd930ea5d5a258f4f',
    mch_id: '10000100',
    device_info: '1000',
    body: 'test',
    nonce_str: 'ibuaiVcKdpRxkhJA',
  }
  expect(addSignature(order, '192006250b4c09247ec02edce69f6a2d').sign).toBe('9A0A8659F005D6984697E2CA0A9CF3B7')
})
