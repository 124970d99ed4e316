import { recordOf, type Fields } from '../../query'
import { GatewayError, text } from '../../route'
import { DAY_MS } from '../clock'
import type { BatchPlan } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { createOrder } from './orders'

/** Creates a plan by which the same order is booked every day or every other day. */
export function createPlan(world: World, user: User, body: Fields): BatchPlan {
  const { contractID } = recordOf(body.prdTask)
  const project = world.projects.find(contractID)
  if (!project) throw new GatewayError('not found')
  const { projectName, customerName, tid } = project
  return world.batchPlans.add({
    sid: world.batchPlans.newID(),
    tid,
    state: 'ptbps_doing',
    createTime: world.clock.text(),
    creatorID: user.id,
    prdTask: { ...recordOf(body.prdTask), projectName, customerName },
    beginTime: text(body.beginTime),
    endTime: text(body.endTime),
    etCustomerBegin: text(body.etCustomerBegin),
    etCustomerEnd: text(body.etCustomerEnd),
    frequency: Number(body.frequency) === 2 ? 2 : 1,
    booked: 0,
  })
}

/** Books the orders of all plans, each order one day before it begins. */
export function bookPlannedOrders(world: World): void {
  const now = world.clock.now().getTime()
  for (const plan of world.batchPlans.rows) {
    const shift = plan.booked * plan.frequency * DAY_MS
    const begin = Date.parse(plan.etCustomerBegin) + shift
    const isOver = begin >= Date.parse(plan.endTime) + DAY_MS
    const user = world.users.find(plan.creatorID)
    if (isOver) plan.state = 'ptbps_done'
    if (!user || isOver || !(begin - DAY_MS <= now)) continue
    plan.booked += 1
    createOrder(world, user, {
      ...plan.prdTask,
      estimatedTime: world.clock.text(begin - now),
      etCustomerEnd: world.clock.text(Date.parse(plan.etCustomerEnd) + shift - now),
    })
  }
}
