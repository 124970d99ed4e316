import type { Frame } from '@/store/records/packing'
import { Clock, DAY_MS } from './clock'
import { Collection } from './collection'
import { Credentials } from './credentials'
import { runPlant, type PlantSimulation } from './logic/plantSimulation'
import type {
  AuxiliaryBill,
  BackReceipt,
  BatchPlan,
  Car,
  Customer,
  Device,
  MaterialReceipt,
  Order,
  OrderAlteration,
  OrderSequence,
  Patrol,
  PipeTask,
  PrintJob,
  Project,
  PumpTask,
  PurchaseDemand,
  QrCode,
  Recipe,
  Repair,
  SaleOrder,
  StockItem,
  UseReceipt,
  Waybill,
} from './plantTypes'
import { seedAudits } from './seed/audits'
import { seedEquipment } from './seed/equipment'
import { seedDuty, seedFleet } from './seed/fleet'
import { seedReceipts } from './seed/materials'
import { seedMessages, seedReports } from './seed/messages'
import { seedOrders } from './seed/orders'
import { seedOffice } from './seed/office'
import { seedPeople } from './seed/people'
import { demoUser, seedProjects } from './seed/projects'
import { seedReference } from './seed/reference'
import { seedSamples, type Sample } from './seed/samples'
import { seedSecondPlant } from './seed/secondPlant'
import { seedSettings } from './seed/settings'
import { seedTenants } from './seed/tenants'
import type {
  ChatAccount,
  CodeReference,
  ConfigEntry,
  Feature,
  Grade,
  Job,
  MixingLine,
  Registration,
  Release,
  Session,
  SmsCode,
  StoredFile,
  TaskMessage,
  Tenant,
  User,
} from './types'

/** All records of the simulated servers, with one shared clock. */
export class World {
  readonly clock = new Clock()
  readonly credentials = new Credentials()

  readonly tenants = new Collection<Tenant>('tid', 'plant')
  readonly users = new Collection<User>('id', 'user')
  readonly sessions = new Collection<Session>('token', 'session')
  readonly smsCodes = new Collection<SmsCode>('mobileNo', '')
  readonly jobs = new Collection<Job>('sid', 'job')
  readonly registrations = new Collection<Registration>('sid', 'registration')
  readonly mixingLines = new Collection<MixingLine>('mixerID', 'mixer')
  readonly grades = new Collection<Grade>('strengthID', 'grade')
  readonly features = new Collection<Feature>('featureID', 'feature')
  readonly codes = new Collection<CodeReference>('code', '')
  readonly configs = new Collection<ConfigEntry>('key', '')
  readonly releases = new Collection<Release>('platform', '')
  readonly messages = new Collection<TaskMessage>('taskMsgID', 'message')
  readonly chatAccounts = new Collection<ChatAccount>('userID', 'usr')

  readonly customers = new Collection<Customer>('customerID', 'customer')
  readonly projects = new Collection<Project>('contractID', 'contract')
  readonly cars = new Collection<Car>('carID', 'car')
  readonly orders = new Collection<Order>('taskID', 'task')
  readonly recipes = new Collection<Recipe>('taskProportionSid', 'recipe')
  readonly sequences = new Collection<OrderSequence>('sid', 'sequence')
  readonly alterations = new Collection<OrderAlteration>('taskChangeID', 'change')
  readonly batchPlans = new Collection<BatchPlan>('sid', 'plan')
  readonly saleOrders = new Collection<SaleOrder>('id', 'sale')
  readonly waybills = new Collection<Waybill>('taskDetailID', 'waybill')
  readonly auxiliaryBills = new Collection<AuxiliaryBill>('auxiliaryID', 'auxiliary')
  readonly pumpTasks = new Collection<PumpTask>('pumpTaskID', 'pumptask')
  readonly pipeTasks = new Collection<PipeTask>('pipeTaskID', 'pipetask')
  readonly receipts = new Collection<MaterialReceipt>('sid', 'receipt')
  readonly purchaseDemands = new Collection<PurchaseDemand>('sid', 'demand')
  readonly usageReceipts = new Collection<UseReceipt>('sid', 'use')
  readonly backReceipts = new Collection<BackReceipt>('sid', 'back')
  readonly qrCodes = new Collection<QrCode>('quickResponseCodeID', 'code')
  readonly stock = new Collection<StockItem>('inventoryID', 'stock')
  readonly printJobs = new Collection<PrintJob>('jobId', 'job')
  readonly devices = new Collection<Device>('sid', 'device')
  readonly repairs = new Collection<Repair>('sid', 'repair')
  readonly patrolProjects = new Collection<Patrol>('sid', 'round')
  readonly patrolTasks = new Collection<Patrol>('sid', 'check')
  readonly samples = new Collection<Sample>('batchId', 'sample')
  /** Results of the packing simulation. */
  readonly simulations = new Collection<{ id: string; frames: Frame[] }>('id', 'frames')
  readonly plantSimulation: PlantSimulation = { start: 0, now: 0, stages: new Map() }
  /** Id of the dispatcher who is recorded as the creator of all waybills. */
  dispatcherID = ''

  readonly files = new Collection<StoredFile>('uri', 'file')
  /** Valid tokens of the file service. */
  readonly fileTokens = new Set<string>()

  /** `log` receives messages that reach users outside the app, such as an SMS. */
  constructor(readonly log: (text: string) => void = () => undefined) {}
}

export interface WorldOptions {
  now?: string
  /**
   * Whether each request first updates the simulation to the current time. Otherwise it advances only when the clock is
   * set.
   */
  live?: boolean
  log?: (text: string) => void
}

/** Creates a new world, which always starts with the same records. */
export function createWorld({ now, log }: WorldOptions = {}): World {
  const world = new World(log)
  if (now) world.clock.set(now)
  seedTenants(world)
  seedReference(world)
  seedSettings(world)
  seedPeople(world)
  seedMessages(world)
  seedProjects(world)
  world.dispatcherID = demoUser(world, 'scheduler')?.id ?? ''

  const start = world.clock.now().getTime() - HISTORY_MS
  world.clock.runAt(start, () => seedFleet(world))
  Object.assign(world.plantSimulation, { start, now: start })
  runPlant(world)
  seedDuty(world)
  seedOrders(world)
  seedReceipts(world)
  seedOffice(world)
  seedEquipment(world)
  seedAudits(world)
  seedSamples(world)
  seedReports(world)
  seedSecondPlant(world)
  // Set the positions of the trucks that were seeded after the simulation.
  runPlant(world)
  world.clock.onChange = () => runPlant(world)
  return world
}

/** Time that a new world simulates first, so that its recent records are consistent. */
const HISTORY_MS = 1.5 * DAY_MS
