import type { Fields } from '../query'
import { GatewayError, route, text, type Route, type SignedInCall } from '../route'
import { processedBy } from '../world/logic/notices'
import { report, resolveReport } from '../world/logic/reports'
import type { TaskMessage } from '../world/types'
import { requireSameUser } from './plantRecords'
import { detail, list, transition } from './recordRoutes'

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
  route('POST', 'PRD_TASK_MSG_URL', ({ world, session, user, body }) => ({
    data: report(world, session.tid, user, readReportFields(body)),
  })),

  transition('PRD_TASK_MSG_URL_CANCEL', 'messages', (call, message) => {
    if (message.senderID !== call.user.id) throw new GatewayError('access denied')
    resolveMessage(call, message, 'ptms_cancelled')
  }),
  transition('PRD_TASK_MSG_URL_PROCESS', 'messages', (call, message) => {
    if (message.receiverID && message.receiverID !== call.user.id) throw new GatewayError('access denied')
    resolveMessage(call, message, 'ptms_processed')
  }),
  route('PUT', 'PRD_TASK_MSG_BATCH_IGNORE_USER_URL/:id', (call) => {
    requireSameUser(call)
    for (const message of call.world.messages.rows) {
      if (message.receiverID === call.user.id && message.state === 'ptms_new')
        resolveMessage(call, message, 'ptms_ignored')
    }
    return {}
  }),
]

function resolveMessage({ world, user, body }: SignedInCall, message: TaskMessage, state: TaskMessage['state']): void {
  if (message.state !== 'ptms_new') throw new GatewayError('order message has been processed')
  resolveReport(world, message, { ...processedBy(world, user, text(body.processRemark)), state })
}

/** Returns the fields of a report that its author may set. The server sets all others. */
function readReportFields(body: Fields): Pick<TaskMessage, 'type' | 'title' | 'body' | 'params' | 'attachments'> {
  const referenceFields = [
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
    ...Object.fromEntries(referenceFields.filter((name) => body[name]).map((name) => [name, text(body[name])])),
    type: text(body.type),
    title: text(body.title),
    body: text(body.body),
    params: text(body.params),
    attachments: Array.isArray(body.attachments) ? body.attachments : [],
  }
}
