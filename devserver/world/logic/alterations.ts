import { ReportTypes } from '@/config/vocabulary/reportTypes'
import type { Fields } from '../../query'
import { GatewayError, text } from '../../route'
import type { Order, OrderAlteration } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { processedBy } from './notices'
import { requireState, rebook } from './orders'
import { report, resolveReport } from './reports'
import { parseObject } from './values'

const fieldLabels: Readonly<Record<string, string>> = {
  ca: '供货方量',
  ecph: '供货速度',
  etStart: '开盘时间',
  etEnd: '开盘截止时间',
}

/** Formats a time for display. Other texts stay unchanged. */
function formatTime(value: string): string {
  return value.replace(/^(\d{4}-\d\d-\d\d)T(\d\d:\d\d).*$/, '$1 $2')
}

/** Requests a change to an order that the plant has already arranged. */
export function requestAlteration(world: World, user: User, order: Order, body: Fields): OrderAlteration {
  requireState(order, ['pts_proportioning', 'pts_progressing', 'pts_suspending'])
  const changes = Object.entries(parseObject(body.changes)).flatMap(([key, value]) =>
    fieldLabels[key] ? [`${fieldLabels[key]}变更为${formatTime(text(value))}`] : [],
  )
  if (changes.length === 0) throw new GatewayError('form invalid, cant commit')
  const remark = text(body.remark)
  const message = `${changes.join('，')}，变更原因：${remark}`
  const { taskID, taskNo, tid } = order
  const taskChangeID = world.alterations.newID()
  const type = 'confirm_order_change'
  const { createTime } = report(world, tid, user, {
    type,
    title: ReportTypes[type].title,
    body: message,
    params: text(body.changes),
    taskID,
    subtaskID: taskChangeID,
  })
  return world.alterations.add({
    taskChangeID,
    tid,
    taskID,
    taskNo,
    createTime,
    senderName: user.name,
    creatorID: user.id,
    creatorName: user.name,
    body: message,
    message,
    remark,
  })
}

export function withdrawAlteration(world: World, user: User, alteration: OrderAlteration): OrderAlteration {
  if (alteration.creatorID !== user.id) throw new GatewayError('access denied')
  if (alteration.processTime) throw new GatewayError('order state error')
  return resolveAlteration(world, user, alteration, { processResult: 0, processRemark: '撤回变更' })
}

/**
 * Resolves all open change requests of an order after the dispatcher has arranged it again. A request is approved if
 * the new arrangement fulfils it. Its changes then become part of the booking.
 */
export function resolveAlterations(world: World, user: User, order: Order): void {
  for (const alteration of world.alterations.rows) {
    if (alteration.taskID !== order.taskID || alteration.processTime) continue
    const requestedChanges = parseObject(
      world.messages.rows.find(({ subtaskID }) => subtaskID === alteration.taskChangeID)?.params,
    )
    const isGranted = isFulfilled(order, requestedChanges)
    if (isGranted) rebook(order, requestedChanges)
    resolveAlteration(world, user, alteration, {
      processResult: isGranted ? 1 : 0,
      processRemark: isGranted ? '' : '已另行安排',
    })
  }
}

function isFulfilled(
  { scheduledCa, scheduledEcph, arrangeTime = '' }: Order,
  { ca, ecph, etStart, etEnd }: Fields,
): boolean {
  const opening = Date.parse(arrangeTime)
  return (
    // Dispatchers arrange only whole cubic metres.
    (ca === undefined || Math.trunc(Number(ca)) === scheduledCa) &&
    (ecph === undefined || Number(ecph) === scheduledEcph) &&
    (etStart === undefined || (opening >= Date.parse(text(etStart)) && opening <= Date.parse(text(etEnd))))
  )
}

/** Closes a change request and its reports in the message boxes. */
export function resolveAlteration(
  world: World,
  user: User,
  alteration: OrderAlteration,
  { processResult, processRemark }: Required<Pick<OrderAlteration, 'processResult' | 'processRemark'>>,
): OrderAlteration {
  const outcome = processedBy(world, user, processRemark)
  const state = alteration.creatorID === user.id ? 'ptms_cancelled' : 'ptms_processed'
  const message = world.messages.rows.find(({ subtaskID }) => subtaskID === alteration.taskChangeID)
  if (message) resolveReport(world, message, { ...outcome, state })
  const { processTime, processorName } = outcome
  return Object.assign(alteration, { processTime, processorName, processRemark, processResult })
}
