import { expect, it } from 'vitest'
import { signed } from './payment'

it('signs all fields in the order of their names, with the key behind them', () => {
  // The worked example of the payment service's documentation.
  const order = {
    appid: 'wxd930ea5d5a258f4f',
    mch_id: '10000100',
    device_info: '1000',
    body: 'test',
    nonce_str: 'ibuaiVcKdpRxkhJA',
  }
  expect(signed(order, '192006250b4c09247ec02edce69f6a2d').sign).toBe('9A0A8659F005D6984697E2CA0A9CF3B7')
})
