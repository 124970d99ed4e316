import { recordOf, type Fields } from '../../query'
import { Refusal, text } from '../../route'
import type { Order, OrderAlteration } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { expectState } from './orders'

const names: Readonly<Record<string, string>> = {
  ca: '供货方量',
  ecph: '供货速度',
  etStart: '开盘时间',
  etEnd: '开盘截止时间',
}

/** Times as people write them; all else stays as it is. */
function readable(value: string): string {
  return value.replace(/^(\d{4}-\d\d-\d\d)T(\d\d:\d\d).*$/, '$1 $2')
}

/** Asks the plant to change an order that it has planned already. */
export function alter(world: World, user: User, order: Order, body: Fields): OrderAlteration {
  expectState(order, ['pts_proportioning', 'pts_progressing', 'pts_suspending'])
  const changes = Object.entries(readChanges(body.changes)).flatMap(([key, value]) =>
    names[key] ? [`${names[key]}变更为${readable(text(value))}`] : [],
  )
  if (changes.length === 0) throw new Refusal('form invalid, cant commit')
  const remark = text(body.remark)
  const message = `${changes.join('，')}，变更原因：${remark}`
  const { taskID, taskNo, tid } = order
  const taskChangeID = world.alterations.newID()
  const createTime = world.clock.text()
  world.messages.add({
    taskMsgID: world.messages.newID(),
    tid,
    category: 'ptmcr_report',
    type: 'confirm_order_change',
    title: '订单变更',
    body: message,
    params: text(body.changes),
    state: 'ptms_new',
    taskID,
    taskNo,
    subtaskID: taskChangeID,
    projectName: order.projectName,
    senderID: user.id,
    senderName: user.name,
    createTime,
    attachments: [],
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
  if (alteration.creatorID !== user.id) throw new Refusal('access denied')
  if (alteration.processTime) throw new Refusal('order state error')
  return settleAlteration(world, user, alteration, { processResult: 0, processRemark: '撤回变更' })
}

/** Ends a request, and its report in the message boxes. */
export function settleAlteration(
  world: World,
  user: User,
  alteration: OrderAlteration,
  { processResult, processRemark }: Required<Pick<OrderAlteration, 'processResult' | 'processRemark'>>,
): OrderAlteration {
  const processed = { processTime: world.clock.text(), processorName: user.name, processRemark }
  const message = world.messages.rows.find(({ subtaskID }) => subtaskID === alteration.taskChangeID)
  const state = alteration.creatorID === user.id ? 'ptms_cancelled' : 'ptms_processed'
  if (message) Object.assign(message, processed, { state, processorID: user.id })
  return Object.assign(alteration, processed, { processResult })
}

function readChanges(changes: unknown): Fields {
  try {
    return recordOf(JSON.parse(text(changes)))
  } catch {
    return {}
  }
}
