import { PUMP_COUNT_TYPES } from '@/config/vocabulary/pumpTasks'
import type { OrderState } from '@/store/records/order'
import { pickFields, recordOf, type Fields } from '../../query'
import { GatewayError, text } from '../../route'
import type { Order, Project } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import {
  requestSiteConfirmation,
  closeConfirmationRequest,
  clearSiteConfirmation,
  processedBy,
  notifySite,
} from './notices'
import { syncTasksWithOrder } from './siteTasks'
import { rowsOf } from './values'
import { recallTrucks } from './waybills'

/** Fields that users can set when they book, change or approve an order. */
const EDITABLE_FIELDS = [
  'constructionSite',
  'address',
  'prdTaskGeofence',
  'contactName',
  'contactMobileNo',
  'remark',
  'requirement',
  'strengthNo',
  'strengthID',
  'prdTaskCharacteristic',
  'stoneSpecification',
  'age',
  'slump',
  'slumpDeviation',
  'concreteTag',
  'pourWay',
  'pumpHeight',
  'pumpLength',
  'pumpArm',
  'pumpElbowCount',
  'points',
  'prdTaskPump',
  'estimatedVolume',
  'targetVolume',
  'estimatedTime',
  'etCustomerEnd',
  'ecaSalesman',
  'ecphSalesman',
  'etSalesmanBegin',
  'etSalesmanEnd',
]

export function createOrder(world: World, user: User, body: Fields): Order {
  const project = world.projects.find(body.contractID)
  if (!project) throw new GatewayError('not found')
  if (project.state !== 'scs_progressing') throw new GatewayError('当前合同不在执行中，不能下单')
  const time = world.clock.text()
  const id = world.orders.newID()
  return world.orders.add({
    taskID: id,
    taskNo: `${time.slice(2, 10).replaceAll('-', '')}-${id.slice(-4)}`,
    tid: project.tid,
    state: 'pts_signing',
    contractID: project.contractID,
    projectName: project.projectName,
    projectShortName: project.projectShortName,
    customerName: project.customerName,
    creatorName: user.name,
    createParty: body.createParty === 'ptct_construction_site' ? body.createParty : 'ptct_concrete_manufacturer',
    createTime: time,
    address: project.address,
    distance: project.distance,
    prdTaskGeofence: project.geoFence,
    prdTaskTotalDist: project.totalDistances.map((distance, index) => ({
      ...distance,
      isDefault: index === 0 ? 1 : 0,
    })),
    constructionManager: project.constructionManager.map(({ name, mobileNo }) => ({ managerUser: { name, mobileNo } })),
    prdTaskWorker: project.constructionMember.map(({ name, mobileNo }) => ({ memberUser: { name, mobileNo } })),
    constructionSite: '',
    strengthNo: '',
    pourWay: '',
    pumpScheduledState: 'prdpss_scheduling',
    pipeScheduledState: 'prdpss_scheduling',
    prdTaskPumpDetail: [],
    pumps: [],
    prdTaskCheckStatus: [],
    prdTaskCheckDetail: [],
    ...pickEditableFields(project, body),
    reportCa: 0,
    deliverCa: 0,
    statisticsCa: 0,
    signVolume: 0,
    mixerSent: 0,
    updateTime: time,
  })
}

/** Books one order for each stage of a pour and links them as a sequence. */
export function createSequence(world: World, user: User, body: Fields): void {
  const { etCustomerBegin: estimatedTime, etCustomerEnd } = body
  const shared = { ...pickFields(body, pumpCountFields), estimatedTime, etCustomerEnd }
  const orders = rowsOf(body.tasks).map((stage) => createOrder(world, user, { ...shared, ...stage }))
  const [first] = orders
  if (!first) throw new GatewayError('order state error')
  const { sid } = world.sequences.add({
    sid: world.sequences.newID(),
    tid: first.tid,
    sequenceTask: orders.map(({ taskID }) => ({ taskSid: taskID })),
  })
  for (const order of orders) order.prdSequenceTask = { sid }
}

/** Changes the given orders of a sequence. If one of them is in the wrong state, none is changed. */
export function changeSequence(
  world: World,
  body: Fields,
  states: readonly OrderState[],
  change: (order: Order, changes: Fields) => void,
): void {
  const sequence = world.sequences.find(body.sid)
  if (!sequence) throw new GatewayError('order sequence not found')
  const members = sequence.sequenceTask.map(({ taskSid }) => taskSid)
  const timeFields = ['estimatedTime', 'etCustomerEnd', 'etSalesmanBegin', 'etSalesmanEnd']
  const shared = pickFields(body, [...pumpCountFields, ...timeFields])
  const changes = rowsOf(body.tasks).map((stage) => {
    const order = world.orders.find(stage.taskID)
    if (!order || !members.includes(order.taskID)) throw new GatewayError('not found')
    requireState(order, states)
    return [order, { ...shared, ...stage }] as const
  })
  for (const [order, stage] of changes) change(order, stage)
}

/** States in which `changeOrder` can change an order. An approved order then needs a new approval. */
export const CHANGEABLE_STATES: readonly OrderState[] = ['pts_signing', 'pts_arranging']

export function changeOrder(world: World, order: Order, changes: Fields): void {
  requireState(order, CHANGEABLE_STATES)
  applyChanges(world, order, changes)
  Object.assign(order, getBookedValues(order), { state: 'pts_signing' })
}

/** Returns the customer's booked values as the salesman's initial values. */
function getBookedValues({ estimatedVolume, targetVolume, estimatedTime, etCustomerEnd }: Order): Partial<Order> {
  return {
    ecaSalesman: estimatedVolume,
    ecphSalesman: targetVolume,
    etSalesmanBegin: estimatedTime,
    etSalesmanEnd: etCustomerEnd,
  }
}

/** Applies a salesman's changes to an approved order, which stays approved. */
export function changeApprovedOrder(world: World, order: Order, changes: Fields): void {
  requireState(order, ['pts_arranging'])
  applyChanges(world, order, changes)
  syncTasksWithOrder(world, order)
}

/** Approves an order with the salesman's values, or with the customer's if there are none. */
export function approve(world: World, order: Order, changes: Fields): void {
  requireState(order, ['pts_signing'])
  applyChanges(world, order, { ...getBookedValues(order), ...changes })
  order.state = 'pts_arranging'
  order.unScheduled = 1
  syncTasksWithOrder(world, order)
}

export function unapprove(world: World, order: Order): void {
  changeState(world, order, ['pts_arranging'], 'pts_signing')
}

const CANCELLABLE_STATES: Readonly<Record<'customer' | 'salesman' | 'scheduler', readonly OrderState[]>> = {
  customer: CHANGEABLE_STATES,
  salesman: CHANGEABLE_STATES,
  scheduler: ['pts_arranging', 'pts_proportioning', 'pts_progressing', 'pts_opening', 'pts_suspending'],
}

export function cancel(world: World, order: Order, role: keyof typeof CANCELLABLE_STATES, body: Fields): void {
  const remark = text(body.cancelRemark) || text(body.notes)
  changeState(world, order, CANCELLABLE_STATES[role], 'pts_cancelled', {
    cancelRemark: remark,
    ...pickFields(body, ['cancelReason', 'cancelResponsibilityParty']),
    closeTime: world.clock.text(),
  })
  recallTrucks(world, order)
  if (role !== 'customer') {
    const reason = [reasonText(world, body.cancelReason), remark].filter(Boolean).join('，')
    notifySite(world, order, {
      title: '订单取消',
      body: `${order.constructionSite}的订单已取消：${reason || '未填写原因'}。`,
    })
  }
}

/** Returns the text of a cancellation reason from the plant's settings. */
function reasonText(world: World, reason: unknown): string {
  const parties = rowsOf(world.configs.find('order-cancel-reasons')?.value)
  return text(parties.flatMap(({ children }) => rowsOf(children)).find(({ value }) => value === reason)?.label)
}

/** Stores the dispatcher's plan for the opening, but does not arrange the order yet. */
export function reserve(world: World, order: Order, body: Fields): void {
  const workers = rowsOf(body.constructionWorker).flatMap(({ sid }) => world.users.find(sid) ?? [])
  changeState(world, order, ['pts_arranging'], 'pts_arranging', {
    ...pickFields(body, ['ecaScheduler', 'ecphScheduler', 'etSchedulerBegin', 'etSchedulerEnd', 'priority', 'remark']),
    ...('constructionWorker' in body && {
      prdTaskWorker: workers.map(({ name, mobileNo }) => ({ memberUser: { name, mobileNo } })),
    }),
    ...mixingLinesOf(body.mixers),
    ...pumpsOf(body),
    pumpTimeRequest: text(body.pumpScheduledTimeNotes),
    unScheduled: 0,
  })
}

/** Arranges an order. Values that the dispatcher has not planned are taken from the salesman's approval. */
export function arrange(world: World, order: Order, body: Fields): void {
  changeState(world, order, ['pts_arranging'], 'pts_proportioning', {
    ecaScheduler: order.ecaScheduler || order.ecaSalesman,
    ecphScheduler: order.ecphScheduler || order.ecphSalesman,
    etSchedulerBegin: order.etSchedulerBegin || order.etSalesmanBegin,
    etSchedulerEnd: order.etSchedulerEnd || order.etSalesmanEnd,
    ...getArrangement(body),
  })
}

export function rearrange(world: World, order: Order, body: Fields): void {
  const before = openingOf(order)
  changeState(world, order, ['pts_proportioning', 'pts_progressing'], order.state, getArrangement(body))
  if (openingOf(order) === before) return
  clearSiteConfirmation(world, order)
  if (order.state === 'pts_progressing') requestSiteConfirmation(world, order)
}

/** Identifies the opening that the site confirms, by its time and volume. */
function openingOf({ arrangeTime = '', scheduledCa }: Order): string {
  return `${Date.parse(arrangeTime)} ${scheduledCa}`
}

/** Applies an approved change request to the booking and to the dispatcher's plan. */
export function rebook(order: Order, { ca, ecph, etStart, etEnd }: Fields): void {
  if (ca !== undefined) order.estimatedVolume = order.ecaScheduler = Number(ca)
  if (ecph !== undefined) order.targetVolume = order.ecphScheduler = Number(ecph)
  if (etStart === undefined) return
  order.estimatedTime = order.etSchedulerBegin = text(etStart)
  order.etCustomerEnd = order.etSchedulerEnd = text(etEnd)
}

export function unarrange(world: World, order: Order, body: Fields): void {
  changeState(world, order, ['pts_proportioning', 'pts_progressing'], 'pts_arranging', {
    arrangeTime: undefined,
    scheduledCa: undefined,
    scheduledEcph: undefined,
    prdTaskMixer: undefined,
    remark: text(body.remark) || order.remark,
  })
  clearSiteConfirmation(world, order)
}

export function startSupply(world: World, order: Order, body: Fields): void {
  changeState(world, order, ['pts_progressing'], 'pts_opening', {
    openingTime: world.clock.text(),
    reportCa: Number(body.reportCA) || order.scheduledCa || 0,
    scheduledEcph: Number(body.arrangeCPH) || order.scheduledEcph,
    ...(Array.isArray(body.totalDistances) && { prdTaskTotalDist: body.totalDistances }),
  })
}

/**
 * Adds the volume that the site has requested, which can be negative, and changes the speed. A suspended order is
 * resumed. Returns false if the order isn't being supplied.
 */
export function changeSupply(
  world: World,
  order: Order | undefined,
  { volume, speed }: Record<string, number>,
): boolean {
  if (order?.state !== 'pts_opening' && order?.state !== 'pts_suspending') return false
  changeState(world, order, [order.state], 'pts_opening', {
    reportCa: Math.max(order.deliverCa, order.reportCa + (volume || 0)),
    scheduledEcph: speed || order.scheduledEcph,
  })
  return true
}

export function suspend(world: World, order: Order, suspendReason: string): void {
  changeState(world, order, ['pts_opening'], 'pts_suspending', { prdTaskSuspend: [{ suspendReason }] })
}

export function close(world: World, order: Order): void {
  changeState(world, order, ['pts_opening'], 'pts_completed', { closeTime: world.clock.text() })
}

/** Records that the site is ready for the opening. */
export function confirmSite(world: World, user: User, order: Order, body: Fields): void {
  requireState(order, ['pts_arranging', 'pts_proportioning', 'pts_progressing'])
  const type = 'ptcdt_construction'
  const state = 'ptcds_confirmed'
  // Close the request first. Otherwise `clearSiteConfirmation` would mark it as invalid.
  closeConfirmationRequest(world, order, processedBy(world, user, ''))
  clearSiteConfirmation(world, order)
  order.prdTaskCheckStatus = [...(order.prdTaskCheckStatus ?? []), { type, state }]
  order.prdTaskCheckDetail = [
    ...(order.prdTaskCheckDetail ?? []),
    {
      type,
      state,
      checkTime: world.clock.text(),
      checkerUser: { name: user.name, mobileNo: user.mobileNo },
      params: text(body.params),
      attachments: Array.isArray(body.attachments) ? body.attachments : [],
    },
  ]
}

/** Sets the site contact of an order, or removes the contact if there is no user. */
export function setContact(world: World, order: Order, user: User | undefined): void {
  requireState(order, [
    'pts_signing',
    'pts_arranging',
    'pts_proportioning',
    'pts_progressing',
    'pts_opening',
    'pts_suspending',
  ])
  order.contactName = user?.name ?? ''
  order.contactMobileNo = user?.mobileNo ?? ''
  order.updateTime = world.clock.text()
}

/** Returns the ids of the pumpmen who work on the pumps of an order. */
export function getPumpmanIDs(order: Order | undefined): string[] {
  return (order?.prdTaskPumpDetail ?? []).flatMap(({ prdPumpTask }) =>
    (prdPumpTask?.prdPumpTaskPumpman ?? []).flatMap(({ pumpmanUser }) => pumpmanUser?.sid ?? []),
  )
}

export function requireState(order: Order, states: readonly OrderState[]): void {
  if (!states.includes(order.state)) throw new GatewayError('order state error')
}

function changeState(
  world: World,
  order: Order,
  from: readonly OrderState[],
  to: OrderState,
  changes: Fields = {},
): void {
  requireState(order, from)
  Object.assign(order, changes, { state: to, updateTime: world.clock.text() })
  syncTasksWithOrder(world, order)
  if (to !== 'pts_progressing') closeConfirmationRequest(world, order, { state: 'ptms_invalid' })
}

function applyChanges(world: World, order: Order, changes: Fields): void {
  Object.assign(order, pickEditableFields(world.projects.find(order.contractID), changes), {
    updateTime: world.clock.text(),
  })
}

function pickEditableFields(project: Project | undefined, body: Fields): Partial<Order> {
  const distances = rowsOf(body.prdTaskTotalDist).flatMap(({ contractTotalDistID, isDefault }) => {
    const projectDistance = project?.totalDistances.find(
      (distance) => distance.contractTotalDistID === contractTotalDistID,
    )
    return projectDistance ? [{ ...projectDistance, isDefault: isDefault ? (1 as const) : (0 as const) }] : []
  })
  const changes = pickFields(body, EDITABLE_FIELDS)
  // Forms without a location send an empty one. It must not replace the location of the order or its project.
  const { center } = recordOf(changes.prdTaskGeofence)
  if (!Array.isArray(center) || center.length !== 2) delete changes.prdTaskGeofence
  return {
    ...changes,
    ...pumpsOf(body),
    // The app sends no pumps with an order that does not need them.
    ...('pourWay' in changes && changes.pourWay !== 'ptpw_pumping' && { prdTaskPump: [] }),
    ...(distances.length > 0 && { prdTaskTotalDist: distances }),
  }
}

const pumpCountFields = PUMP_COUNT_TYPES.map(([count]) => count)

/** Converts the pump counts of a form to a list. Returns no fields if there are no pumps, or if the form has a list. */
function pumpsOf(body: Fields): Partial<Order> {
  if (Array.isArray(body.prdTaskPump) || !pumpCountFields.some((field) => Number(body[field]) > 0)) return {}
  return { prdTaskPump: PUMP_COUNT_TYPES.map(([field, type]) => ({ type, quantity: Number(body[field]) || 0 })) }
}

function getArrangement(body: Fields): Partial<Order> {
  return {
    arrangeTime: text(body.arrangeTime),
    scheduledCa: Number(body.arrangeCA),
    scheduledEcph: Number(body.arrangeCPH),
    ...('remark' in body && { remark: text(body.remark) }),
    // The app writes the field as `Mixers` when it changes an arrangement.
    ...mixingLinesOf(body.mixers ?? body.Mixers),
  }
}

function mixingLinesOf(ids: unknown): Partial<Order> {
  return Array.isArray(ids) ? { prdTaskMixer: ids.map((mixerID) => ({ mixerID: text(mixerID) })) } : {}
}
