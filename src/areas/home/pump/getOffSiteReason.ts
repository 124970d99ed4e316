import { metresToFenceCenter } from '@/flow/parts/distances'
import { getCurrentPosition } from '@/platform/position'
import { useOrderStore } from '@/store/modules/order'
import type { Order } from '@/store/records/order'
import { ignoreFailure } from '@/store/requests/requestError'

/** Returns why the user is not considered to be at an order's site, or undefined if they are there. */
export async function getOffSiteReason({ taskID }: Pick<Order, 'taskID'>): Promise<string | undefined> {
  const fence = await fetchFence(taskID)
  if (!fence) return '读取订单信息失败，不能判断在工地，不能当班！'
  if (!fence.center?.length) return '订单地理围栏未定义，不能判断在工地，不能当班！'
  const position = await getCurrentPosition()
  if (!position) return '手机定位获取失败，无法当班！'
  const metres = metresToFenceCenter(fence, position) ?? Infinity
  return metres <= (fence.radius ?? 0) ? undefined : '您当前不在工地，无法当班！'
}

/** Resolves to undefined if the order fails to load or has no fence. The user sees the same message in both cases. */
async function fetchFence(id: string): Promise<Order['prdTaskGeofence']> {
  const reply = await useOrderStore().fetchOrderByOID({ id }).catch(ignoreFailure)
  return reply?.data.prdTaskGeofence
}
