import type { RouteName } from '@/config/routeNames'
import { OrderTables } from '@/config/vocabulary/orders'
import type { Order, OrderState } from '@/store/records/order'
import { isDevMode } from '@/util/devMode'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { bookTime } from './bookingPeriods'

/** An order as lists show it. The rating screen also receives this record. */
interface OrderCard {
  title: string
  taskNo: string
  /** The most relevant volume and time for the order's state. */
  arrangeTime: [volume: string, time: string]
  state: OrderState
  /** Class of the state's color; on the screen for mix designs, the color itself. */
  color: string
  /** Id of the order's sequence; empty for a single order. */
  segmentType: string
  constructionSite: string
  /** Only on the screens for arranging pumps or pipes. */
  tasksScheduledState?: keyof typeof OrderTables.order_schedule_status
  /** Only on the screen for mix designs. */
  proportionState?: keyof typeof proportionColors
}

type VolumeField = 'estimatedVolume' | 'ecaSalesman' | 'scheduledCa' | 'signVolume'
/** The beginning or the end of a period. */
type PeriodField = 'estimatedTime' | 'etCustomerEnd' | 'etSalesmanBegin' | 'etSalesmanEnd'
type TimeField = 'arrangeTime' | 'openingTime' | 'closeTime' | 'updateTime'
type ShownFields = readonly [volume: VolumeField, time: TimeField | readonly [begin: PeriodField, end: PeriodField]]

const booked: ShownFields = ['estimatedVolume', ['estimatedTime', 'etCustomerEnd']]
const approved: ShownFields = ['ecaSalesman', ['etSalesmanBegin', 'etSalesmanEnd']]
const arranged: ShownFields = ['scheduledCa', 'arrangeTime']
const started: ShownFields = ['scheduledCa', 'openingTime']

const shownToPlant: Readonly<Record<OrderState, ShownFields>> = {
  pts_signing: booked,
  pts_arranging: approved,
  pts_proportioning: arranged,
  pts_progressing: arranged,
  pts_opening: started,
  pts_suspending: started,
  pts_completed: ['signVolume', 'closeTime'],
  pts_cancelled: ['signVolume', 'updateTime'],
}
/** Until the supply starts, customers see what they booked themselves. */
const shownToCustomer: typeof shownToPlant = {
  ...shownToPlant,
  pts_arranging: booked,
  pts_proportioning: booked,
  pts_progressing: booked,
}

const proportionColors = { scheduling: '#ff8d1a', enabled: '#2a82e4', stopped: '#d43030' }

/** Returns the content of an order's card, which depends on the current screen. */
export function orderCard(order: Order, route: RouteName | undefined, isCustomer: boolean): OrderCard {
  const { projectName, taskNo, state, constructionSite, prdSequenceTask } = order
  const [volume, time] = (isCustomer ? shownToCustomer : shownToPlant)[state] ?? booked
  return {
    title: projectName ?? '',
    taskNo,
    arrangeTime: [volumeText(order, volume), timeText(order, time)],
    state,
    segmentType: prdSequenceTask?.sid ?? '',
    constructionSite,
    ...statusOf(order, route),
  }
}

function statusOf(
  order: Order,
  route: RouteName | undefined,
): Pick<OrderCard, 'color' | 'tasksScheduledState' | 'proportionState'> {
  if (route === 'pumpschedule' || route === 'pipeschedule') {
    const scheduled = route === 'pumpschedule' ? order.pumpScheduledState : order.pipeScheduledState
    const tasksScheduledState = scheduled || 'prdpss_scheduling'
    return { tasksScheduledState, color: OrderTables.order_schedule_color[tasksScheduledState] }
  }
  if (route === 'proportionschedule') {
    const proportionState = proportionStateOf(order)
    return { proportionState, color: proportionColors[proportionState] }
  }
  return { color: OrderTables.order_color[order.state] ?? '' }
}

function proportionStateOf({ state, prdTaskProportion }: Order): keyof typeof proportionColors {
  if (state === 'pts_proportioning') return 'scheduling'
  const isEnabled = prdTaskProportion?.some(
    (recipe) => recipe.type === 'ptp_concrete_production' && recipe.state === 'ptps_enabled',
  )
  return isEnabled ? 'enabled' : 'stopped'
}

/** In dev mode, adds the time at which the order was last updated. */
function volumeText(order: Order, field: VolumeField): string {
  const volume = order[field]
  if (volume == null) return ''
  return isDevMode() ? `${volume}方 测试${order.updateTime ?? ''}` : `${volume}方`
}

function timeText(order: Order, time: ShownFields[1]): string {
  return typeof time === 'string' ? IsoDateUtil.time2LocalTime(order[time]) : bookTime(order[time[0]], order[time[1]])
}
