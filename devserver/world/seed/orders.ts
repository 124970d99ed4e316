import type { Fields } from '../../query'
import { approve, arrange, cancel, createOrder, createSequence, startSupply, reserve, suspend } from '../logic/orders'
import { releaseRecipes } from '../logic/recipes'
import { sendPumpTasks, arrangePipemen, arrangePump } from '../logic/siteTasks'
import type { Car, Order, Project } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { demoUser } from './projects'
import { HOME_PLANT } from './tenants'

/** Minutes between two orders, so short that some are always in progress. */
const ORDER_INTERVAL_MINUTES = 60
const HOUR = 3_600_000

const sites = ['3#楼5层梁板', '地下室底板A区', '2#楼剪力墙', '承台及地梁', '1#楼屋面', '路面垫层', '车库顶板B区']
/** Project numbers of successive orders. The demo customer places those for number 1, which comes most often. */
const projects = [1, 2, 3, 1, 4, 5, 1, 6, 7, 1, 8, 9, 1, 10, 11]
const grades = ['C30', 'C35', 'C30', 'C40', 'C25', 'C20']
const volumes = [96, 120, 90, 150, 80, 100, 110]
const speeds = [30, 40, 25, 35]
const pourWays = ['ptpw_pumping', 'ptpw_pumping', 'ptpw_self_dump', 'ptpw_pumping', 'ptpw_tower_crane']

const oneTruckPump = [{ type: 'ptpt_car', quantity: 1 }]
const twoTruckPumps = [{ type: 'ptpt_car', quantity: 2 }]
const truckAndFixedPump = [
  { type: 'ptpt_car', quantity: 1 },
  { type: 'ptpt_fixed', quantity: 1 },
]
/** Pumps that successive orders need. */
const requiredPumps = [oneTruckPump, twoTruckPumps, [], truckAndFixedPump, []]

/**
 * Books an order every hour, so that the plant always has one whose supply can start soon. `minute` counts from the
 * start of the simulation.
 */
export function bookNextOrder(world: World, minute: number): void {
  const turn = Math.floor(minute / ORDER_INTERVAL_MINUTES)
  if (minute % ORDER_INTERVAL_MINUTES === 1 && projectOf(world, turn)) bookOrder(world, turn, 20 / 60, 'ready')
}

function projectOf(world: World, turn: number): Project | undefined {
  return world.projects.find(`contract${String(projects[turn % projects.length]).padStart(4, '0')}`)
}

type Progress = 'signing' | 'arranging' | 'reserved' | 'proportioning' | 'ready'

/** Seeds orders in each state before the pour, a sequence of orders, cancelled ones and a suspended one. */
export function seedOrders(world: World): void {
  const upcomingOrders: Progress[] = [
    'signing',
    'signing',
    'signing',
    'arranging',
    'arranging',
    'reserved',
    'proportioning',
    'proportioning',
    'ready',
    'ready',
    'ready',
    'ready',
    'ready',
    'proportioning',
  ]
  upcomingOrders.forEach((progress, index) => bookOrder(world, index, moveToDaytime(world, 20 + index * 1.5), progress))
  const customer = demoUser(world, 'customer')
  if (customer) {
    const period = { estimatedTime: world.clock.day(2, 6), etCustomerEnd: world.clock.day(2, 12) }
    const stages = ['底板', '墙柱', '顶板'].map((part, index) => ({
      ...createBooking(world, 0, 30),
      ...period,
      constructionSite: `4#楼${part}`,
      estimatedVolume: 60 + index * 20,
    }))
    createSequence(world, customer, { tasks: stages })
  }
  for (const [index, role] of (['customer', 'salesman', 'scheduler'] as const).entries()) {
    cancel(
      world,
      bookOrder(world, index + 3, moveToDaytime(world, 12), role === 'scheduler' ? 'arranging' : 'signing'),
      role,
      {
        cancelRemark: '施工计划变更',
      },
    )
  }
  // Suspend one of the customer's orders. Their later orders are supplied as usual.
  world.clock.runAt(world.clock.now().getTime() - 8 * HOUR, () => {
    const suspended = bookOrder(world, 27, -1, 'ready')
    startSupply(world, suspended, {})
    suspend(world, suspended, '工地停工')
  })
}

/** Moves a booking between midnight and 06:00 to the first hour of the plant's day. */
function moveToDaytime(world: World, hours: number): number {
  const hour = Number(world.clock.text(hours * HOUR).slice(11, 13))
  return hours + Math.max(6 - hour, 0)
}

/** Books an order that begins in `hours`, and advances it to the given `progress`. `turn` selects its data. */
function bookOrder(world: World, turn: number, hours: number, progress: Progress): Order {
  const order = createOrder(world, creatorOf(world, turn), createBooking(world, turn, hours))
  if (progress === 'signing') return order
  approve(world, order, {})
  const { estimatedVolume, targetVolume, estimatedTime = '', etCustomerEnd } = order
  const mixingLineIDs = world.mixingLines.rows
    .filter(({ tid }) => tid === order.tid)
    .slice(0, 2)
    .map(({ mixerID }) => mixerID)
  if (progress === 'reserved') {
    reserve(world, order, {
      ecaScheduler: estimatedVolume,
      ecphScheduler: targetVolume,
      etSchedulerBegin: estimatedTime,
      etSchedulerEnd: etCustomerEnd,
      priority: 2,
      mixers: mixingLineIDs,
      pumpScheduledTimeNotes: '电话联系',
    })
  }
  if (progress === 'arranging' || progress === 'reserved') return order
  arrange(world, order, {
    arrangeTime: estimatedTime,
    arrangeCA: estimatedVolume,
    arrangeCPH: targetVolume,
    mixers: mixingLineIDs,
  })
  if (progress !== 'ready') return order
  if (order.pourWay === 'ptpw_pumping') assignCrews(world, order)
  releaseRecipes(world, order)
  return order
}

function creatorOf(world: World, turn: number): User {
  const user = demoUser(world, isCustomerOrder(turn) ? 'customer' : 'sale')
  if (!user) throw new Error('the demo accounts must be seeded before the orders')
  return user
}

function isCustomerOrder(turn: number): boolean {
  return projects[turn % projects.length] === projects[0]
}

/** Returns the fields of a booking that begins in `hours`. `turn` selects its project and its other values. */
export function createBooking(world: World, turn: number, hours: number): Fields {
  const pick = <T>(list: readonly T[]): T | undefined => list[turn % list.length]
  const project = projectOf(world, turn)
  const contact = project?.constructionManager[0]
  const strengthNo = pick(grades)
  const pourWay = pick(pourWays)
  const isPumped = pourWay === 'ptpw_pumping'
  return {
    contractID: project?.contractID,
    createParty: isCustomerOrder(turn) ? 'ptct_construction_site' : 'ptct_concrete_manufacturer',
    constructionSite: pick(sites),
    contactName: contact?.name,
    contactMobileNo: contact?.mobileNo,
    strengthNo,
    strengthID: world.grades.rows.find((grade) => grade.strengthNo === strengthNo)?.strengthID,
    prdTaskCharacteristic: [],
    stoneSpecification: '5-25',
    age: 28,
    slump: 180,
    slumpDeviation: 20,
    concreteTag: '',
    requirement: '',
    remark: turn % 4 === 0 ? '请提前半小时联系现场' : '',
    pourWay,
    pumpHeight: isPumped ? 30 : 0,
    pumpLength: isPumped ? 50 : 0,
    pumpArm: isPumped ? 56 : 0,
    pumpElbowCount: isPumped ? 6 : 0,
    points: isPumped ? 2 : 1,
    prdTaskPump: isPumped ? (pick(requiredPumps) ?? []) : [],
    estimatedVolume: pick(volumes),
    targetVolume: pick(speeds),
    estimatedTime: world.clock.text(hours * HOUR),
    etCustomerEnd: world.clock.text((hours + 6) * HOUR),
  }
}

/** Returns whether a pump car works for another order at the time of this one. */
function isBusy(world: World, { carID }: Car, { estimatedTime = '' }: Order): boolean {
  return world.orders.rows.some(
    ({ state, pumps = [], arrangeTime = '' }) =>
      ['pts_progressing', 'pts_opening', 'pts_suspending'].includes(state) &&
      Math.abs(Date.parse(arrangeTime) - Date.parse(estimatedTime)) < PUMP_BUSY_MS &&
      pumps.some(({ pumpID }) => pumpID === carID),
  )
}

/** Time after the start of an order until its pump car is free again. */
const PUMP_BUSY_MS = 5 * HOUR

/** Assigns a suitable pump car with its crew to each pump, and pipemen to the fixed pumps. */
function assignCrews(world: World, order: Order): void {
  const isFixed = ({ species }: Car): boolean => species === 'scsp_fixed_pump'
  const freePumps = world.cars.rows.filter(
    (car) => car.tid === HOME_PLANT && car.species !== 'scsp_mixer' && !isBusy(world, car, order),
  )
  const truckPumps = freePumps.filter((car) => !isFixed(car))
  const fixedPumps = freePumps.filter(isFixed)
  for (const { sid, type } of order.prdTaskPumpDetail ?? []) {
    const car = (type === 'ptpt_fixed' ? fixedPumps : truckPumps).shift()
    const pumpmanSids = car?.pumpManIDs?.split(',')
    arrangePump(world, order, {
      taskPumpDetailSid: sid,
      pumpCarSid: car?.carID,
      pumpmanSids,
      pumpDriverSid: car?.driverIDs,
    })
  }
  sendPumpTasks(world, order)
  const pipemanID = demoUser(world, 'pipe')?.id
  for (const task of world.pipeTasks.rows) {
    if (task.taskID === order.taskID) arrangePipemen(world, task, [{ pipemanID }])
  }
}
