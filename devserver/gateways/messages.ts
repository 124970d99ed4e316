import { listRows, type Fields } from '../query'
import { Refusal, route, text, type Route, type SignedInCall } from '../route'
import type { TaskMessage } from '../world/types'

export const messages: Route[] = [
  route('GET', 'PRD_TASK_MSG_USER_MESSAGE_URL/:id', (call) =>
    listOwn(
      call,
      ({ category, receiverID, roleGroup }) =>
        category === 'ptmcr_message' &&
        receiverID === call.user.id &&
        (!roleGroup || !call.query.rolegroup || roleGroup === call.query.rolegroup),
    ),
  ),
  route('GET', 'PRD_TASK_MSG_USER_REPORT_URL/:id', (call) =>
    listOwn(call, ({ category, senderID }) => category === 'ptmcr_report' && senderID === call.user.id),
  ),

  route('GET', 'PRD_TASK_MSG_URL', (call) => listRows(ofPlant(call), call.query)),
  route('GET', 'PRD_TASK_MSG_URL/:id', (call) => ({ data: found(call) })),
  route('POST', 'PRD_TASK_MSG_URL', ({ world, session, user, body }) => {
    const message = world.messages.add({
      ...reportFields(body),
      taskMsgID: world.messages.newID(),
      tid: session.tid,
      category: 'ptmcr_report',
      state: 'ptms_new',
      senderID: user.id,
      senderName: user.name,
      createTime: world.clock.text(),
    })
    return { data: message }
  }),

  route('PUT', 'PRD_TASK_MSG_URL_CANCEL/:id', (call) => {
    const message = found(call)
    if (message.senderID !== call.user.id) throw new Refusal('access denied')
    return settle(call, message, 'ptms_cancelled')
  }),
  route('PUT', 'PRD_TASK_MSG_URL_PROCESS/:id', (call) => {
    const message = found(call)
    if (message.receiverID && message.receiverID !== call.user.id) throw new Refusal('access denied')
    return settle(call, message, 'ptms_processed')
  }),
  route('PUT', 'PRD_TASK_MSG_BATCH_IGNORE_USER_URL/:id', (call) => {
    checkOwn(call)
    for (const message of call.world.messages.rows) {
      if (message.receiverID === call.user.id && message.state === 'ptms_new') settle(call, message, 'ptms_ignored')
    }
    return {}
  }),
]

function listOwn(call: SignedInCall, test: (message: TaskMessage) => boolean): object {
  checkOwn(call)
  return listRows(ofPlant(call).filter(test), call.query)
}

function checkOwn({ params, user }: SignedInCall): void {
  if (params.id !== user.id) throw new Refusal('access denied')
}

function ofPlant({ world, session }: SignedInCall): TaskMessage[] {
  return world.messages.rows.filter(({ tid }) => tid === session.tid)
}

function found(call: SignedInCall): TaskMessage {
  const message = ofPlant(call).find(({ taskMsgID }) => taskMsgID === call.params.id)
  if (!message) throw new Refusal('not found')
  return message
}

function settle({ world, user, body }: SignedInCall, message: TaskMessage, state: TaskMessage['state']): object {
  if (message.state !== 'ptms_new') throw new Refusal('order message has been processed')
  Object.assign(message, {
    state,
    processorID: user.id,
    processorName: user.name,
    processTime: world.clock.text(),
    processRemark: text(body.processRemark),
  })
  return { data: message }
}

/** What the author of a report says; the rest is the server's. */
function reportFields(body: Fields): Pick<TaskMessage, 'type' | 'title' | 'body' | 'params' | 'attachments'> {
  const objects = [
    'taskID',
    'taskNo',
    'subtaskType',
    'subtaskID',
    'subtaskNo',
    'carID',
    'carNo',
    'carPlateNumber',
    'projectName',
  ]
  return {
    ...Object.fromEntries(objects.filter((name) => body[name]).map((name) => [name, text(body[name])])),
    type: text(body.type),
    title: text(body.title),
    body: text(body.body),
    params: text(body.params),
    attachments: Array.isArray(body.attachments) ? body.attachments : [],
  }
}
