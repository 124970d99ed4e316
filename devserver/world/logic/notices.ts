import type { RoleGroupName } from '@/config/roles/roleGroups'
import type { Order } from '../plantTypes'
import type { TaskMessage, User } from '../types'
import type { World } from '../world'

type Notice = Pick<TaskMessage, 'title' | 'body'> & Partial<TaskMessage>

/** Sends a message to users, who see it only in the given role. */
export function sendMessage(
  world: World,
  tid: string,
  roleGroup: RoleGroupName,
  receiverIDs: string[],
  notice: Notice,
): void {
  for (const receiverID of new Set(receiverIDs)) {
    world.messages.add({
      type: 'msg_common',
      params: '{}',
      senderID: '',
      senderName: `${world.tenants.find(tid)?.shortName ?? ''}调度室`,
      attachments: [],
      ...notice,
      taskMsgID: world.messages.newID(),
      tid,
      category: 'ptmcr_message',
      state: 'ptms_new',
      roleGroup,
      receiverID,
      createTime: world.clock.text(),
    })
  }
}

export function notifySite(world: World, order: Order, notice: Notice): void {
  sendMessage(world, order.tid, 'customer', getSiteUserIDs(world, order), { ...subjectOf(order), ...notice })
}

/**
 * Asks the site to confirm that it is ready for the opening. Does nothing if the opening time has passed, or if the
 * site has already been asked or has already confirmed.
 */
export function requestSiteConfirmation(world: World, order: Order): void {
  const isPast = Date.parse(order.arrangeTime ?? '') <= world.clock.now().getTime()
  if (isPast || order.prdTaskCheckStatus?.some((check) => check.type === SITE_CHECK)) return
  order.prdTaskCheckStatus = [...(order.prdTaskCheckStatus ?? []), { type: SITE_CHECK, state: '' }]
  const time = order.arrangeTime?.slice(5, 16).replace('T', ' ')
  const body = `${order.constructionSite}计划${time}开盘，供货${order.scheduledCa}方，请确认工地是否就绪。`
  notifySite(world, order, { type: CONFIRMATION_MESSAGE, title: '开盘确认', body })
}

/**
 * Clears the site's confirmation and the request for it, because the opening has been changed or cancelled, or because a
 * new confirmation replaces them.
 */
export function clearSiteConfirmation(world: World, order: Order): void {
  closeConfirmationRequest(world, order, { state: 'ptms_invalid' })
  const withoutSiteCheck = <T extends { type: string }>(checks: T[] = []): T[] =>
    checks.filter(({ type }) => type !== SITE_CHECK)
  order.prdTaskCheckStatus = withoutSiteCheck(order.prdTaskCheckStatus)
  order.prdTaskCheckDetail = withoutSiteCheck(order.prdTaskCheckDetail)
}

/** Closes the request to confirm the opening, because the site has done so or no longer needs to. */
export function closeConfirmationRequest(world: World, { taskID }: Order, outcome: Partial<TaskMessage>): void {
  for (const message of world.messages.rows) {
    if (message.taskID === taskID && message.type === CONFIRMATION_MESSAGE && message.state === 'ptms_new') {
      Object.assign(message, outcome)
    }
  }
}

const CONFIRMATION_MESSAGE = 'confirm_open_constructionunit'
/** Type of the check that the site confirms. Other types are for pumps and pipes. */
const SITE_CHECK = 'ptcdt_construction'

/** Returns the fields that link a message to its order. */
export function subjectOf(order: Order | undefined): Partial<TaskMessage> {
  return { taskID: order?.taskID, taskNo: order?.taskNo, projectName: order?.projectName }
}

/** Returns the ids of all users who manage the site of an order or waybill, or work there. */
export function getSiteUserIDs(world: World, { contractID }: Pick<Order, 'contractID'>): string[] {
  const project = world.projects.find(contractID)
  const contacts = [...(project?.constructionManager ?? []), ...(project?.constructionMember ?? [])]
  return contacts.flatMap(({ contactID }) => contactID ?? [])
}

/** Returns the fields of a message that this user processes now. */
export function processedBy(world: World, user: User | undefined, processRemark: string): Partial<TaskMessage> {
  const processTime = world.clock.text()
  return { state: 'ptms_processed', processorID: user?.id, processorName: user?.name, processTime, processRemark }
}
