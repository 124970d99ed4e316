import type { Party, ReportSubject } from '@/common/reports/exceptionReport'
import type { Order, OrderState } from '@/store/records/order'

/** Actions that the user can request, by order state. */
const handlingOptions: Readonly<Record<OrderState, readonly string[]>> = {
  pts_signing: ['其他方案'],
  pts_arranging: ['其他方案'],
  pts_proportioning: ['取消订单', '其他方案'],
  pts_progressing: ['取消订单', '其他方案'],
  pts_opening: ['取消订单', '暂停供应', '提高供应速度', '降低供应速度', '其他方案'],
  pts_suspending: ['取消订单', '其他方案'],
  pts_completed: ['其他方案'],
  pts_cancelled: ['其他方案'],
}
/**
 * Salesmen cannot request to pause a running supply or to change its speed. At present, only customers have a button
 * that opens the form.
 */
const salesHandlingOptions: typeof handlingOptions = { ...handlingOptions, pts_opening: ['取消订单', '其他方案'] }

const beforeOpening = ['订单重复申报', '工地未准备好', '天气异常']
const atSite = ['施工异常', '工地停工', '接管异常', '泵车异常', '天气异常']

const causes: Readonly<Record<string, Partial<Record<OrderState, readonly string[]>>>> = {
  取消订单: {
    pts_proportioning: beforeOpening,
    pts_progressing: beforeOpening,
    pts_opening: ['工地未准备好', ...atSite],
    pts_suspending: ['工地未准备好', ...atSite],
  },
  暂停供应: { pts_opening: ['工地未准备好', '质量不合格', ...atSite] },
  提高供应速度: { pts_opening: ['断料了'] },
  降低供应速度: { pts_opening: ['压料了'] },
  其他方案: { pts_signing: ['工地未准备好'], pts_arranging: ['工地未准备好'] },
}
/** The party that is responsible for a cause. For all other causes, it is the site. */
const parties: Readonly<Record<string, Party>> = { 质量不合格: '供应方', 天气异常: '其他' }

const times = ['半小时内', '1小时内', '2小时内', '2小时以上']

export function orderReport({ taskID, state }: Pick<Order, 'taskID' | 'state'>, isSale: boolean): ReportSubject {
  const handle = (isSale ? salesHandlingOptions : handlingOptions)[state]
  const hasNoDefault = isSale && state === 'pts_opening'
  return {
    group: 'order',
    about: { taskID },
    handlingFirst: true,
    initialValues: { handleSelected: hasNoDefault ? '' : handle[0] },
    choices: (handling) => ({
      handle,
      exception: handling ? causesOf(handling, state) : undefined,
      handleTime: handling === '暂停供应' ? times : undefined,
    }),
  }
}

function causesOf(handling: string, state: OrderState): Record<string, Party> {
  return Object.fromEntries((causes[handling]?.[state] ?? []).map((cause) => [cause, parties[cause] ?? '施工方']))
}
