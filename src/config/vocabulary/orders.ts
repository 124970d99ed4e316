import { mapRows, pick, stepsOf, type StepModel } from './tables'

interface OrderStateRow extends StepModel {
  readonly label: string
  readonly color: string
  /** Titles of the quantity and the time on the order card. */
  readonly field: readonly [quantity: string, time: string]
  /** Replaces `field` on the cards of customers. */
  readonly customerField?: OrderStateRow['field']
}

const states = {
  pts_signing: {
    label: '待审核',
    color: 'color_order_status_new',
    step: 1,
    title: ['待审核', '待计划', '供应中', '未完成'],
    field: ['预约供货方量', '预约开盘时间'],
  },
  pts_arranging: {
    label: '待计划',
    color: 'color_order_status_approval',
    step: 2,
    title: ['已审核', '待计划', '供应中', '未完成'],
    field: ['审核供货方量', '审核开盘时间'],
    customerField: ['预约供货方量', '预约开盘时间'],
  },
  pts_proportioning: {
    label: '待配比',
    color: 'color_order_status_scheduling',
    step: 2,
    title: ['已审核', '待配比', '供应中', '未完成'],
    field: ['安排供货方量', '安排开盘时间'],
    customerField: ['预约供货方量', '预约开盘时间'],
  },
  pts_progressing: {
    label: '待开盘',
    color: 'color_order_status_formulating',
    step: 2,
    title: ['已审核', '待开盘', '供应中', '未完成'],
    field: ['安排供货方量', '安排开盘时间'],
    customerField: ['预约供货方量', '预约开盘时间'],
  },
  pts_opening: {
    label: '供应中',
    color: 'color_order_status_manufacturing',
    step: 3,
    title: ['已审核', '已开盘', '供应中', '未完成'],
    field: ['安排供货方量', '开盘时间'],
  },
  pts_suspending: {
    label: '暂停中',
    color: 'color_order_status_suspend',
    step: 3,
    title: ['已审核', '已开盘', '暂停中', '未完成'],
    field: ['安排供货方量', '开盘时间'],
  },
  pts_completed: {
    label: '已完成',
    color: 'color_order_status_done',
    step: 5,
    title: ['已审核', '已开盘', '生产完毕', '已完成'],
    field: ['完成方量', '完成时间'],
  },
  pts_cancelled: {
    label: '已取消',
    color: 'color_order_status_terminated',
    step: 5,
    title: ['已审核', '已开盘', '生产完毕', '已中止'],
    field: ['完成方量', '取消时间'],
  },
} satisfies Record<string, OrderStateRow>

export type OrderState = keyof typeof states

/** Orders that the dispatcher has scheduled, and for which changes can be requested. */
export const ALTERABLE_ORDER_STATES: readonly OrderState[] = ['pts_proportioning', 'pts_progressing', 'pts_suspending']

/** Approved orders whose supply has not started. Their site can still confirm that it is ready. */
export const UNOPENED_ORDER_STATES: readonly OrderState[] = ['pts_arranging', 'pts_proportioning', 'pts_progressing']

/** Orders that the dispatcher has scheduled and that are neither completed nor cancelled. */
export const ARRANGED_ORDER_STATES: readonly OrderState[] = [
  'pts_proportioning',
  'pts_progressing',
  'pts_opening',
  'pts_suspending',
]
/** All states except "cancelled", which lists show only on request. */
export const LISTED_ORDER_STATES: readonly OrderState[] = [
  'pts_signing',
  'pts_arranging',
  ...ARRANGED_ORDER_STATES,
  'pts_completed',
]

/** Scheduling states of an order's pumps or pipes. An empty state counts as `prdpss_scheduling`. */
const schedules = {
  prdpss_scheduling: { label: '安排中', color: 'color_order_scheduling' },
  prdpss_scheduled: { label: '已安排', color: 'color_order_scheduled' },
}

export type PumpScheduleState = keyof typeof schedules

const infoTitles = {
  taskNo: '订单编号',
  customerName: '施工单位',
  constructionSite: '施工部位',
  pourWay: '浇筑方式',
  creatorName: '提交人员',
  createTime: '提交时间',
  etCustomer: '预约开盘时间',
  estimatedVolume: '预约供货方量',
  targetVolume: '预约供货速度',
  etSalesman: '审核开盘时间',
  ecaSalesman: '审核供货方量',
  ecphSalesman: '审核供货速度',
  etScheduler: '计划开盘时间',
  ecaScheduler: '计划供货方量',
  ecphScheduler: '计划供货速度',
  arrangeTime: '安排开盘时间',
  scheduledCa: '安排供货方量',
  scheduledEcph: '安排供货速度',
  workDuration: '预计施工',
  strengthNo: '强度标号',
  openingTime: '开盘时间',
  rmcplants: '可用搅拌楼',
  doneTime: '完成时间',
  terminatedTime: '取消时间',
  predictedCloseTime: '预计完成',
  amount: '已发方量',
  technicalFeature: '特性',
  contactName: '现场联系人',
  contactMobileNo: '联系电话',
}

export const OrderTables = {
  order_status: {
    ...pick(states, 'label'),
    // Titles of steps, not states. The last entry is for orders without a state.
    requesting: '待审核',
    requested: '已审核',
    examine: '待计划',
    examined: '已计划',
    schedule: '待配比',
    scheduled: '已配比',
    formulate: '待开盘',
    formulated: '已开盘',
    pause: '暂停中',
    producting: '供应中',
    producted: '生产完毕',
    invalid: '已中止',
    do: '未完成',
    '': '其他',
  },
  order_color: pick(states, 'color'),
  order_state: stepsOf(states),
  order_schedule_status: pick(schedules, 'label'),
  order_schedule_color: pick(schedules, 'color'),
  /** States of an order's mix design. These codes are the app's own, not the server's. */
  order_proportion_status: { scheduling: '待配比', scheduled: '已配比', enabled: '已启用', stopped: '停用中' },
  orderList_Title: cardTitles(({ field }) => field),
  orderList_Title_Customer: cardTitles(({ field, customerField }) => customerField ?? field),
  COMP_ORDER_INFO_TITLES: infoTitles,
  COMP_ORDER_INFO_TITLES_ALL: {
    ...infoTitles,
    fixedPumpCount: '固定泵数',
    truckMountedPumpCount: '汽车泵数',
    selfContainedPumpCount: '自备固定泵数',
    scTruckMountedPumpCount: '自备汽车泵数',
    pumpHeight: '泵送高度',
    pumpLength: '泵送长度',
    pumpArm: '泵车臂长',
    pumpElbowCount: '泵弯管数',
    points: '施工点数',
    stoneSpecification: '石子规格',
    age: '龄期',
    slump: '坍落度',
    concreteTag: '砼标识',
    requirement: '其他技术要求',
    address: '交货地点',
    notes: '备注',
  },
} as const

interface OrderCardTitle {
  readonly id: OrderState
  readonly title: string
  readonly color: string
  readonly field: OrderStateRow['field']
}

function cardTitles(fieldOf: (row: OrderStateRow) => OrderStateRow['field']) {
  const cardTitle = (row: OrderStateRow, id: OrderState): OrderCardTitle => ({
    id,
    title: row.label,
    color: row.color,
    field: fieldOf(row),
  })
  return mapRows(states, cardTitle)
}
