import type { TaskMessage } from '@/store/records/message'
import { tell } from '@/store/tell'
import type { StepParams } from '../types'
import { step, STOP } from '../parts/skeleton'

/** Reloads a message after its record has changed. */
export const funcRefreshMessageByOID = step({
  onFailure: 'end',
  async act(root, { id }) {
    if (id) await root.refreshMessageByOID({ id })
  },
})

export const funcSendReport = step({
  onFailure: 'end',
  async act(root, params) {
    await root.sendMsg({ data: messageBody(params) })
    showSent(params, '消息发送成功')
  },
})

/** A waybill's surplus can be reported only once. */
export const funcSendReportReturn = step({
  onFailure: 'end',
  async act(root, params) {
    const body = messageBody(params)
    const taskDetailID = body.subtaskID ?? ''
    if (root.getLastReportReturn()(taskDetailID).count) {
      tell('同一货单剩退只允许报告一次')
      return STOP
    }
    await root.sendMsg({ data: body })
    showSent(params, '剩退料回报成功')
    const time = Math.floor(Date.now() / 1000)
    root.setLastReportReturn({ value: { taskDetailID, taskID: '', time, count: 1 } })
  },
})

export const funcCancelReport = step({
  onFailure: 'endAndReport',
  async act(root, params) {
    await root.cancelReport({ id: params.id, data: { processRemark: '' } })
    tell('消息撤销成功', 'success')
    params.isHandleResult = true
  },
  failed: (params) => (params.isHandleResult = false),
})

function messageBody({ mCreateMsgBody }: StepParams): Partial<TaskMessage> {
  return mCreateMsgBody?.() ?? {}
}

/** Confirms that the report was sent, and mentions it if the attachments were not uploaded. */
export function showSent({ attachmentsMissing }: StepParams, text: string): void {
  if (attachmentsMissing) tell(`${text}，但附件未能上传`)
  else tell(text, 'success')
}
