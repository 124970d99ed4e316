import { expect, it } from 'vitest'
import { OrderTables } from '@/config/vocabulary/orders'
import type { Order, OrderState } from '@/store/records/order'
import { orderMenu } from './orderActions'

it.each(Object.keys(OrderTables.order_status) as OrderState[])(
  'a site worker who may not order does not copy an order in %s either',
  (state) => {
    const copy = orderMenu('customer', { state } as Order).find(({ title }) => title === '拷贝下单')
    expect(copy?.rightName).toBe('%group-login%.add-order')
  },
)
