import { expect, it } from 'vitest'
import { OrderTables } from '@/config/vocabulary/orders'
import type { Order, OrderState } from '@/store/records/order'
import { orderMenu } from './orderActions'

it.each(Object.keys(OrderTables.order_status) as OrderState[])(
  'copying an order in state %s requires customers to have the right to order',
  (state) => {
    const copy = orderMenu('customer', { state } as Order).find(({ title }) => title === '拷贝下单')
    expect(copy?.rightName).toBe('%group-login%.add-order')
  },
)
