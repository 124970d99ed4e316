import { WAYBILL_STATE_NAMES } from '@/config/vocabulary/waybills'
import { funcGetPourTypeDispName } from '@/common/orders/pourWays'
import type { Order } from '@/store/records/order'
import type { WaybillInfo, WaybillState } from '@/store/records/waybill'
import { useOrderStore } from '@/store/modules/order'
import { useWaybillStore } from '@/store/modules/waybill'
import { Abandoned } from '@/store/requests/context'
import { alertUser, showToast } from '@/ui/alert'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { kilometres } from '@/util/values'
import type { WaybillLink } from './waybillLink'

/** Shows the current state of the waybill that a message links to. */
export async function showWaybill({ waybillID, orderID }: WaybillLink): Promise<void> {
  try {
    const { data: waybill } = await useWaybillStore().fetchWaybillInfo({ id: waybillID })
    const { data: order } = await useOrderStore().fetchOrderByOID({ id: orderID })
    const lines = waybillLines(waybill, order)
    if (!lines) return await showToast('暂无信息')
    const title = `${waybill.projectShortName ?? ''}(${WAYBILL_STATE_NAMES[waybill.state]})`
    await alertUser({ title, message: lines.join('\n'), confirm: '好的', align: 'left' })
  } catch (error) {
    if (error instanceof Abandoned) throw error
    await showToast('查询信息失败')
  }
}

/** Returns the lines for the waybill's state, or undefined if the truck has not left yet or the waybill is cancelled. */
function waybillLines(waybill: WaybillInfo, order: Order): string[] | undefined {
  const rowsByState: Partial<Record<WaybillState | '', [title: string, value: string][]>> = {
    ptds_completed: [['运送距离', kilometres(waybill.distance)]],
    ptds_delivering: [['运送距离', kilometres(waybill.distance)]],
    ptds_delaying: [['到达时间', IsoDateUtil.time2LocalTime(waybill.arriveTime)]],
    ptds_unloading: [
      ['到达时间', IsoDateUtil.time2LocalTime(waybill.arriveTime)],
      ['开始卸料', IsoDateUtil.time2LocalTime(waybill.startUnloadTime)],
    ],
    ptds_returning: [
      ['回程时间', IsoDateUtil.time2LocalTime(waybill.endUnloadTime)],
      ['运送距离', kilometres(waybill.distance)],
      // The total distance is that of the trip to the site, as on the other pages.
      ['总距离', kilometres(waybill.distance)],
    ],
  }
  const stateRows = rowsByState[waybill.state]
  if (!stateRows) return undefined
  const rows: [title: string, value: unknown][] = [
    ['车牌编号', `${waybill.carNo ?? ''}-${waybill.carPlateNumber ?? ''}`],
    ['发货编号', waybill.taskDetailNo],
    ['施工部位', waybill.constructionSite],
    ['强度标号', waybill.strengthNo],
    ['同时施工点数', order.points],
    ['浇筑方式', order.pourWay && funcGetPourTypeDispName(order.pourWay)],
    ['泵信息', waybill.pumpID || formatPumps(order)],
    ['发货放量', waybill.cubicAmount],
    ['签收放量', waybill.signVolume === 0 ? '暂未签收' : waybill.signVolume],
    ...stateRows,
  ]
  return rows.map(([title, value]) => `${title}：${value ?? ''}`)
}

function formatPumps({ pumps }: Order): string {
  if (!pumps?.length) return '非泵送'
  return pumps.map(({ pumpID }) => pumpID && `${pumpID};`).join('')
}
