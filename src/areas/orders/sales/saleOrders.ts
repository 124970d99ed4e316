import type { ListFilter } from '@/common/list/ListPage.vue'
import { codesOf } from '@/common/list/listSearch'
import type { SaleOrderQuery } from '@/store/modules/saleorder'
import type { SearchFilterData } from '@/store/searchData'
import { groupThousands } from '@/util/values'

/** Name and color of each state of a sales order. */
export const SALE_ORDER_STATES: Partial<Record<string | number, { name: string; color: string }>> = {
  1: { name: '待审批', color: 'color_order_status_new' },
  2: { name: '已审批', color: 'color_order_status_formulating' },
  3: { name: '未通过', color: 'color_order_status_suspend' },
}

export const saleOrderFilters: ListFilter<'status'>[] = [
  {
    field: 'status',
    title: '订单状态',
    heading: '选择订单状态',
    single: true,
    options: [
      { name: '待审核', value: '1' },
      { name: '已审核', value: '2' },
      { name: '未通过', value: '3' },
    ],
  },
]

type Amounts = Partial<Record<'unit_price' | 'expect_amount' | 'act_amount' | 'pay_amount', number>>

/** Returns an order or a product with its amounts as text. An amount of 0 means that it is not known yet. */
export function formatAmounts<R extends Amounts>(record: R) {
  const formatAmount = (amount?: number) => (amount ? `${groupThousands(String(amount))}元` : '')
  return {
    ...record,
    unit_price: formatAmount(record.unit_price),
    expect_amount: formatAmount(record.expect_amount),
    act_amount: formatAmount(record.act_amount),
    pay_amount: formatAmount(record.pay_amount),
  }
}

/** Returns the query for the trading platform. `usePagedList` adds the paging. */
export function saleOrderQuery({ filter }: SearchFilterData<'status'>): SaleOrderQuery {
  const status = codesOf(filter.status)
  return { source: 'supplier', ...(status.length && { where: JSON.stringify({ status }) }) }
}
