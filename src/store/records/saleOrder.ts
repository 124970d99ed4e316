/** An order on the trading platform. Here and in its products, an `amount` is money in yuan, not a volume. */
export interface SaleOrder {
  id: string
  order_number: string
  customer_name?: string
  creator_name?: string
  expect_amount?: number
  act_amount?: number
  pay_amount?: number
  /** 1 is pending, 2 approved, 3 rejected. */
  status: '1' | '2' | '3'
}

/** One truck that was weighed at the plant. */
export interface TruckWeighing {
  order_dtl_number: string
  car_number: string
  driver?: string
  weight_in?: number
  time_in?: string
  weight_out?: number
  time_out?: string
  act_qty?: number
}

export interface SaleOrderProduct {
  id: string
  product_id: string
  unit_price?: number
  expect_qty?: number
  expect_amount?: number
  act_qty?: number
  act_amount?: number
  carInfo?: TruckWeighing[]
}
