import type { RoleGroupName } from '@/config/roles/roleGroups'
import { ReportTypes, type ReportTypeCode } from '@/config/vocabulary/reportTypes'
import type { Fields } from '../../query'
import { text } from '../../route'
import type { Car } from '../plantTypes'
import type { TaskMessage, User } from '../types'
import type { World } from '../world'
import { takeOutOfService, returnToService } from './breakdowns'
import { processedBy, getSiteUserIDs, subjectOf, sendMessage } from './notices'
import { changeSupply } from './orders'
import { parseObject } from './values'
import { acceptPartially } from './waybills'

type Report = Partial<TaskMessage>
type ReportAction = (world: World, report: TaskMessage, values: Fields) => void

/** Reports that take effect immediately. */
const IMMEDIATE_ACTIONS: Partial<Record<ReportTypeCode, ReportAction>> = {
  report_mixing_car_breakdown: (world, report) => takeOutOfService(world, truckOf(world, report)),
  report_mixing_car_maintenance_completed: (world, report) => returnToService(world, truckOf(world, report)),
  report_apply_prd_task_detail_return: (world, { subtaskID, senderID }, values) => {
    const waybill = world.waybills.find(subtaskID)
    if (!waybill || ![waybill.driverID, ...getSiteUserIDs(world, waybill)].includes(senderID)) return
    // Returned concrete has not been accepted, even if the reported `signCubic` includes it.
    const acceptedVolume = waybill.totalVolume - Number(values.surplusCubic)
    acceptPartially(world, waybill, {
      signVolume: Math.min(Number(values.signCubic), acceptedVolume),
      returnReason: text(values.refuseNotes),
      returnRemark: '',
      returnResponsibleParty: text(values.responsibleParty),
    })
  },
}

/** Returns the truck that a report is about, if the sender is one of its drivers. */
function truckOf(world: World, { carID, senderID }: TaskMessage): Car | undefined {
  const car = world.cars.find(carID)
  return car?.driverIDs.split(',').includes(senderID) ? car : undefined
}

/**
 * Requests of a site that take effect when a dispatcher processes them. If no dispatcher does so in time, the local
 * server approves them. It leaves all other requests to the users.
 */
const AUTO_APPROVED: Partial<Record<ReportTypeCode, ReportAction>> = {
  report_apply_modifyamount: applySupplyRequest,
  report_apply_resume: applySupplyRequest,
}

/** Time until the simulated office approves a site's request or an application to join the plant. */
export const REVIEW_DELAY_MS = 3 * 60_000

/**
 * Records a report and passes it on to the dispatchers. Reports of the group `driver`, such as a breakdown, also go to
 * the fleet managers.
 */
export function report(world: World, tid: string, user: User, fields: Report): TaskMessage {
  const message = world.messages.add({
    type: '',
    title: '',
    body: '',
    params: '',
    attachments: [],
    // A report may name its order only by id, so add the order's other fields.
    ...subjectOf(world.orders.find(fields.taskID)),
    // The app sends the numbers of all other tasks itself, but not that of an auxiliary task.
    subtaskNo: world.auxiliaryBills.find(fields.subtaskID)?.auxiliaryNo,
    ...fields,
    taskMsgID: world.messages.newID(),
    tid,
    category: 'ptmcr_report',
    state: 'ptms_new',
    senderID: user.id,
    senderName: user.name,
    createTime: world.clock.text(),
  })
  const concernsTruck = ReportTypes[message.type as ReportTypeCode]?.id === 'driver'
  for (const [group, right] of concernsTruck ? [DISPATCHERS, FLEET] : [DISPATCHERS]) {
    const { taskMsgID: reportID, ...reportFields } = message
    sendMessage(world, tid, group, getUserIDsWithRight(world, tid, right), {
      ...reportFields,
      type: 'msg_common',
      reportID,
    })
  }
  runReportAction(IMMEDIATE_ACTIONS, world, message)
  return message
}

const DISPATCHERS: [RoleGroupName, string] = ['scheduler', 'dispatcher-login']
const FLEET: [RoleGroupName, string] = ['fleet', 'fleet-login']

/** Closes a message. A report is closed together with the copies that its recipients have received. */
export function resolveReport(world: World, message: TaskMessage, outcome: Partial<TaskMessage>): void {
  const source = world.messages.find(message.reportID) ?? message
  const state = outcome.state === 'ptms_cancelled' ? 'ptms_invalid' : outcome.state
  for (const copy of world.messages.rows) {
    if (copy.reportID === source.taskMsgID && copy.state === 'ptms_new') Object.assign(copy, outcome, { state })
  }
  // Reading a change request does not resolve it.
  const resolvesReport = message === source || source.type !== 'confirm_order_change'
  if (source.state !== 'ptms_new' || !resolvesReport) return
  Object.assign(source, outcome)
  if (outcome.state === 'ptms_processed') runReportAction(AUTO_APPROVED, world, source)
}

/** Approves the requests of sites that no dispatcher has processed in time. */
export function processReports(world: World): void {
  const latestCreateTime = world.clock.now().getTime() - REVIEW_DELAY_MS
  for (const message of world.messages.rows) {
    const isAutoApproved = message.category === 'ptmcr_report' && message.type in AUTO_APPROVED
    if (!isAutoApproved || message.state !== 'ptms_new' || Date.parse(message.createTime) > latestCreateTime) continue
    const order = world.orders.find(message.taskID)
    if (!order || !getSiteUserIDs(world, order).includes(message.senderID)) continue
    const dispatcher = world.users.find(getUserIDsWithRight(world, message.tid, 'dispatcher-login')[0])
    resolveReport(world, message, processedBy(world, dispatcher, ''))
  }
}

function runReportAction(actions: typeof IMMEDIATE_ACTIONS, world: World, message: TaskMessage): void {
  actions[message.type as ReportTypeCode]?.(world, message, parseObject(message.params))
}

function applySupplyRequest(world: World, report: TaskMessage, values: Fields): void {
  const isChanged = changeSupply(world, world.orders.find(report.taskID), {
    volume: Number(values.stageConstructionCubic),
    speed: Number(values.estimatedConstructionSpeed),
  })
  if (isChanged) report.processRemark = '已按申请安排'
}

function getUserIDsWithRight(world: World, tid: string, right: string): string[] {
  return world.users.rows.filter(({ tids, rights }) => tids.includes(tid) && rights.includes(right)).map(({ id }) => id)
}
