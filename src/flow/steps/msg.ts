import { notify } from '@/store/notify'
import { showAlert } from '@/ui/alert'
import type { FlowOutput } from '../types'
import { step, STOP } from '../parts/step'

/**
 * Reloads a message that the user has handled. Before that, marks it as handled, so that the user can't handle it again
 * while it loads or if the request fails.
 */
export const funcRefreshMessageByOID = step<'refreshMessageByOID'>({
  onFailure: 'end',
  isDisplayStep: true,
  async run(root, { id }, options) {
    if (!id) return
    root.refreshMsgProcessState({ taskMsgID: id, state: 'ptms_processed' })
    await root.refreshMessageByOID({ id }, options)
  },
})

export const funcSendReport = step<'sendReport'>({
  onFailure: 'end',
  async run(root, params) {
    await root.sendMsg({ data: params.mCreateMsgBody?.() ?? {} })
    // The form stays open if the attachments are missing.
    showSent(params, '消息发送成功', '，可重新发送')
  },
})

/** A waybill's surplus can be reported only once. */
export const funcSendReportReturn = step<'sendReportReturn'>({
  onFailure: 'end',
  async run(root, params) {
    const body = params.mCreateMsgBody?.() ?? {}
    const taskDetailID = body.subtaskID ?? ''
    if (root.getLastReportReturn()(taskDetailID).count) {
      notify('同一货单剩退只允许报告一次')
      return STOP
    }
    await root.sendMsg({ data: body })
    showSent(params, '剩退料回报成功')
    const time = Math.floor(Date.now() / 1000)
    root.setLastReportReturn({ value: { taskDetailID, time, count: 1 } })
  },
})

export const funcCancelReport = step<'cancelReport'>({
  onFailure: 'endWithResult',
  async run(root, params) {
    await root.cancelReport({ id: params.id, data: { processRemark: '' } })
    notify('消息撤销成功', 'success')
    params.isHandleResult = true
  },
  handleFailure: (params) => (params.isHandleResult = false),
})

/** Shows the text after a report or a confirmation was sent, and tells the user if its attachments are missing. */
export function showSent({ attachmentsMissing }: FlowOutput, text: string, advice = ''): void {
  // This is an alert, because the user may have to take the pictures again. The next message would replace a snackbar.
  if (attachmentsMissing) showAlert({ title: '提示', message: `${text}，但附件未能上传${advice}`, kind: 'error' })
  else notify(text, 'success')
}
