import type { PipeTaskType } from '@/config/vocabulary/pipeTasks'
import type { OrderPumpDetail, OrderPumpType } from '@/store/records/order'
import { pickFields, type Fields } from '../../query'
import { GatewayError, text } from '../../route'
import type { Car, Order, PipeTask, PumpTask } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { rowsOf } from './values'

const PIPE_TASK_TYPES: readonly PipeTaskType[] = ['pptt_previous', 'pptt_during']

/** Updates the list of pumps and their tasks to match the number of pumps that the order needs. */
function syncPumps(world: World, order: Order): void {
  const previous = order.prdTaskPumpDetail ?? []
  order.prdTaskPumpDetail = (order.prdTaskPump ?? []).flatMap(({ type, quantity }) => {
    const existing = previous.filter((row) => row.type === type)
    return Array.from({ length: quantity }, (_, index) => existing[index] ?? createPump(world, order, type))
  })
  const count = (type: OrderPumpType): number => order.prdTaskPumpDetail?.filter((row) => row.type === type).length ?? 0
  order.fixedQuantity = count('ptpt_fixed')
  order.carQuantity = order.truckMountedPumpCount = count('ptpt_car')
  for (const row of previous.filter((one) => !order.prdTaskPumpDetail?.includes(one))) {
    const { pump, pipes } = tasksOf(world, row)
    if (pump) world.pumpTasks.remove(pump)
    for (const task of pipes) world.pipeTasks.remove(task)
  }
}

function createPump(world: World, order: Order, type: OrderPumpType): OrderPumpDetail {
  const isPlantPump = type === 'ptpt_fixed' || type === 'ptpt_car'
  const id = world.pumpTasks.newID()
  const sid = `${order.taskID}-${id}`
  const shared = {
    tid: order.tid,
    ...orderFields(order),
    createTime: world.clock.text(),
    state: 'ppts_scheduling',
  } as const
  if (isPlantPump)
    world.pumpTasks.add({ ...shared, pumpTaskID: id, pumpTaskNo: `BS${id.slice(-4)}`, pumpCarID: '', pumpmans: [] })
  for (const pipeType of type === 'ptpt_fixed' ? PIPE_TASK_TYPES : []) {
    const pipeTaskID = world.pipeTasks.newID()
    world.pipeTasks.add({
      ...shared,
      pipeTaskID,
      pipeTaskNo: `JG${pipeTaskID.slice(-4)}`,
      type: pipeType,
      taskPumpID: sid,
      ...pickFields({ ...order }, ['pumpHeight', 'pumpLength', 'pumpElbowCount']),
      pipemans: [],
    })
  }
  return {
    sid,
    taskPumpDetailID: sid,
    type,
    pumpCar: { sid: '', code: '' },
    driverUser: { sid: '', name: '' },
    prdPumpTask: { sid: isPlantPump ? id : '', prdPumpTaskPumpman: [] },
  }
}

/** Assigns a pump car, its driver and its crew to one pump of an order. */
export function arrangePump(world: World, order: Order, body: Fields): void {
  const row = order.prdTaskPumpDetail?.find(({ sid }) => sid === body.taskPumpDetailSid)
  if (!row) throw new GatewayError('not found')
  if (body.pumpCarSid && !world.cars.find(body.pumpCarSid)) throw new GatewayError('vehicle not found')
  const car = world.cars.find(body.pumpCarSid)
  const crew = listOf(body.pumpmanSids).flatMap((id) => personOf(world, id) ?? [])
  row.pumpSid = car?.carID
  row.pumpCar = { sid: car?.carID ?? '', code: car?.code ?? '', plateNumber: car?.plateNumber }
  row.driverUser = personOf(world, body.pumpDriverSid) ?? { sid: '', name: '' }
  row.prdPumpTask = {
    sid: row.prdPumpTask?.sid ?? '',
    prdPumpTaskPumpman: crew.map((pumpmanUser) => ({ pumpmanUser })),
  }
  order.pumps = order.prdTaskPumpDetail?.flatMap(({ pumpSid }) => (pumpSid ? [{ pumpID: pumpSid }] : []))

  const { pump, pipes } = tasksOf(world, row)
  const pumpCar = { pumpCarNo: car?.code, pumpCarPlateNumber: car?.plateNumber }
  for (const task of pipes) Object.assign(task, pumpCar)
  if (!pump) return
  Object.assign(pump, pumpCar, {
    pumpCarID: car?.carID ?? '',
    pumpCarOnDutyPumpmanID: car?.onDutyPumpManID,
    pumpmans: crew.map(({ sid, name }) => ({ pumpmanID: sid, pumpmanName: name })),
  })
}

/** Sends the pump tasks of an order to their crews. */
export function sendPumpTasks(world: World, order: Order): void {
  order.pumpScheduledState = 'prdpss_scheduled'
  for (const task of world.pumpTasks.rows) {
    if (task.taskID === order.taskID && task.state === 'ppts_scheduling') task.state = 'ppts_new'
  }
}

export function arrangePipemen(world: World, task: PipeTask, pipemans: unknown): void {
  task.pipemans = rowsOf(pipemans).flatMap(({ pipemanID }) =>
    world.users.find(pipemanID) ? { pipemanID: text(pipemanID) } : [],
  )
  const isManned = task.pipemans.length > 0
  if (task.state === 'ppts_scheduling' && isManned) task.state = 'ppts_new'
  if (task.state === 'ppts_new' && !isManned) task.state = 'ppts_scheduling'
  const order = world.orders.find(task.taskID)
  const hasUnmannedTask = world.pipeTasks.rows.some(
    (one) => one.taskID === task.taskID && one.state === 'ppts_scheduling',
  )
  if (order) order.pipeScheduledState = hasUnmannedTask ? 'prdpss_scheduling' : 'prdpss_scheduled'
}

/** Records on the order that a pump is in place, or that its pipes are laid. */
export function confirmInPlace(world: World, { name, mobileNo }: User, task: PumpTask | PipeTask): void {
  const order = world.orders.find(task.taskID)
  const isPipe = 'taskPumpID' in task
  const type = isPipe ? ('ptcdt_pipe' as const) : ('ptcdt_pump' as const)
  const state = 'ptcds_confirmed'
  const pumps = (order?.prdTaskPumpDetail ?? []).filter(
    (row) => row.type === 'ptpt_fixed' || (row.type === 'ptpt_car' && !isPipe),
  )
  const pump = pumps.find((row) => {
    const tasks = tasksOf(world, row)
    return [tasks.pump, ...tasks.pipes].includes(task)
  })
  if (!order || !pump) return
  const { pumpSid } = pump
  const check = { type, state, pumpSid, checkTime: world.clock.text(), checkerUser: { name, mobileNo } }
  order.prdTaskCheckDetail = [...(order.prdTaskCheckDetail ?? []), check]
  const isConfirmed = (row: OrderPumpDetail): boolean =>
    order.prdTaskCheckDetail?.some((one) => one.type === type && one.pumpSid === row.pumpSid) ?? false
  order.prdTaskCheckStatus = [
    ...(order.prdTaskCheckStatus ?? []).filter((one) => one.type !== type),
    { type, state: pumps.every(isConfirmed) ? state : '' },
  ]
}

/** Completes a pipe task. If the pipes are laid before the pour, the task need not have been started. */
export function finishPipes(world: World, user: User, task: PipeTask, measures: Fields): void {
  const isOneStep = task.type === 'pptt_previous' && task.state === 'ppts_new'
  if (task.state !== 'ppts_executing' && !isOneStep) throw new GatewayError('state error')
  Object.assign(task, pickFields(measures, ['pumpHeight', 'pumpLength', 'pumpElbowCount']), {
    state: 'ppts_done',
    updateTime: world.clock.text(),
  })
  if (task.type === 'pptt_previous') confirmInPlace(world, user, task)
}

/** Sets the pumpman on duty on a pump car, or removes the current one. */
export function setPumpDuty(world: World, car: Car, pumpman: { id: string; name: string } | undefined): void {
  Object.assign(car, { onDutyPumpManID: pumpman?.id ?? '', onDutyPumpManName: pumpman?.name ?? '' })
  for (const task of world.pumpTasks.rows) {
    if (task.pumpCarID === car.carID) task.pumpCarOnDutyPumpmanID = pumpman?.id ?? ''
  }
}

/** Updates the pump and pipe tasks to match their order, even if the crews have not reported each step. */
export function syncTasksWithOrder(world: World, order: Order): void {
  if (order.state === 'pts_arranging') syncPumps(world, order)
  const updateTime = world.clock.text()
  const isOfOrder = ({ taskID }: PumpTask | PipeTask): boolean => taskID === order.taskID
  for (const task of [...world.pumpTasks.rows.filter(isOfOrder), ...world.pipeTasks.rows.filter(isOfOrder)]) {
    Object.assign(task, orderFields(order))
    const state = getTaskState(task, order.state)
    if (state !== task.state) Object.assign(task, { state, updateTime })
  }
}

/** Returns the state that a task has when its order is in this state. */
function getTaskState(task: PumpTask | PipeTask, orderState: Order['state']): PumpTask['state'] {
  if (task.state === 'ppts_done') return 'ppts_done'
  if (orderState === 'pts_cancelled') return 'ppts_cancelled'
  if (task.state === 'ppts_scheduling') return 'ppts_scheduling'
  const isLaidBefore = 'type' in task && task.type === 'pptt_previous'
  if (orderState === 'pts_completed' || (orderState === 'pts_opening' && isLaidBefore)) return 'ppts_done'
  return orderState === 'pts_opening' ? 'ppts_executing' : task.state
}

function orderFields(order: Order) {
  const { taskID, taskNo, projectName, constructionSite, strengthNo, scheduledCa, arrangeTime } = order
  return { taskID, taskNo, projectName, constructionSite, strengthNo, scheduledCa, arrangeTime }
}

function tasksOf(world: World, { sid, prdPumpTask }: OrderPumpDetail): { pump?: PumpTask; pipes: PipeTask[] } {
  return {
    pump: world.pumpTasks.find(prdPumpTask?.sid),
    pipes: world.pipeTasks.rows.filter(({ taskPumpID }) => taskPumpID === sid),
  }
}

function personOf(world: World, id: unknown): { sid: string; id: string; name: string; mobileNo: string } | undefined {
  const user = world.users.find(id)
  return user && { sid: user.id, id: user.id, name: user.name, mobileNo: user.mobileNo }
}

function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}
