import type { Fields } from '../query'
import { route, text, type Route, type SignedInCall } from '../route'
import type { TaskMessage } from '../world/types'
import { checkOwn } from './plantRecords'
import { detail, list, move, now } from './rows'

export const messages: Route[] = [
  list(
    'PRD_TASK_MSG_USER_MESSAGE_URL/:id',
    'messages',
    ({ category, receiverID, roleGroup }, { user, query }) =>
      category === 'ptmcr_message' &&
      receiverID === user.id &&
      (!roleGroup || !query.rolegroup || roleGroup === query.rolegroup),
  ),
  list(
    'PRD_TASK_MSG_USER_REPORT_URL/:id',
    'messages',
    ({ category, senderID }, { user }) => category === 'ptmcr_report' && senderID === user.id,
  ),
  list('PRD_TASK_MSG_URL', 'messages'),
  detail('PRD_TASK_MSG_URL', 'messages'),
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

  move('PRD_TASK_MSG_URL_CANCEL', 'messages', {
    from: ['ptms_new'],
    to: 'ptms_cancelled',
    set: processed,
    by: ({ senderID }, { user }) => senderID === user.id,
  }),
  move('PRD_TASK_MSG_URL_PROCESS', 'messages', {
    from: ['ptms_new'],
    to: 'ptms_processed',
    set: processed,
    by: ({ receiverID }, { user }) => !receiverID || receiverID === user.id,
  }),
  route('PUT', 'PRD_TASK_MSG_BATCH_IGNORE_USER_URL/:id', (call) => {
    checkOwn(call)
    for (const message of call.world.messages.rows) {
      if (message.receiverID === call.user.id && message.state === 'ptms_new')
        Object.assign(message, processed(call), { state: 'ptms_ignored' })
    }
    return {}
  }),
]

function processed(call: SignedInCall): Partial<TaskMessage> {
  const { user, body } = call
  return {
    processorID: user.id,
    processorName: user.name,
    processTime: now(call),
    processRemark: text(body.processRemark),
  }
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
