import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { ReportTypes, type ReportType } from '@/config/vocabulary/reportTypes'
import { matchesSent } from '@/util/matchesSent'
import { encodePathSegment } from '@/util/values'
import { appendRows, emptyList, mergeRow, setRows } from '../actions/lists'
import { CONFIRM_RESEND, type SimilarRecord } from '../requests/createRequests'
import { SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { request, requestRaw, type RequestOptions } from '../requests/request'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Paged, Value } from '../types'
import { useLoginStore } from './login'
import type { TaskMessage } from '../records/message'

/** The last search that the filter page saved for the message list. Times and types are stored as their labels. */
interface MessageSearchData {
  keyword: string
  filter: { state: string[]; msgType: string; arrangeTime: string }
}

type Messages = ApiEnvelope<TaskMessage[]>

/** The user's task messages and reports, and the number of unread ones. */
export const useMessageStore = defineStore('message', {
  state: () => ({
    messageInfo: null as ApiEnvelope<TaskMessage> | null,
    /** System messages. Null after they are cleared, until some are loaded again. */
    messages: emptyList() as Paged<TaskMessage> | null,
    subscriptions: emptyList<TaskMessage>(),
    /** Reports that the user has sent. */
    reports: emptyList<TaskMessage>(),
    /** All messages of one order, waybill or other record. */
    history: emptyList<TaskMessage>(),
    /** Name of the open tab of the message box. */
    filter: '',
    unreadNum: 0,
    /** The plant's message that the user answers by confirming that the site is ready for the supply. */
    message: null as TaskMessage | null,
    nowMessageID: '',
    messageSearchData: {
      keyword: '',
      filter: { state: [], msgType: '全部', arrangeTime: '全部' },
    } as MessageSearchData,
  }),

  getters: {
    getMessageInfo: (state) => state.messageInfo?.data,
    getMessages: (state) => state.messages?.data,
    getMsgTotal: (state) => state.messages?.total ?? undefined,
    getReports: (state) => state.reports.data,
    getReportTotal: (state) => state.reports.total ?? undefined,
    getSubscriptions: (state) => state.subscriptions.data,
    getSubscriptionTotal: (state) => state.subscriptions.total ?? undefined,
    getHistoryMsg: (state) => state.history.data,
    getHistoryMsgTotal: (state) => state.history.total ?? undefined,
    getFilter: (state) => state.filter,
    getMessageUnreadNum: (state) => state.unreadNum,
    getSingleMessage: (state) => state.message ?? undefined,
    getSingleMessageID: (state) => state.nowMessageID,
    getMessageSearchData: (state) => state.messageSearchData,
  },

  actions: {
    setFilter({ value }: Value<string>): void {
      this.filter = value
    },
    setSingleMessage(message: TaskMessage): void {
      this.message = message
      this.nowMessageID = message.taskMsgID
    },
    setMessageSearchData(search: MessageSearchData): void {
      this.messageSearchData = search
    },
    setMessageInfo({ value }: Value<ApiEnvelope<TaskMessage>>): void {
      this.messageInfo = value
    },
    setMessageUnreadNum({ value }: Value<{ total?: number }>): void {
      this.unreadNum = value.total ?? 0
    },
    /** Updates a message in all lists except the subscriptions. */
    refreshMsgProcessState(message: Partial<TaskMessage>): void {
      for (const list of [this.messages, this.reports, this.history]) {
        if (list) mergeRow(list.data, message, 'taskMsgID')
      }
    },

    async refreshMessageByOID(
      payload: ApiActionPayload,
      options?: { tip: boolean },
    ): Promise<ApiEnvelope<TaskMessage>> {
      const reply = await request<TaskMessage>(payload, {
        url: `${ApiEndpoints.PRD_TASK_MSG_URL}/${encodePathSegment(payload.id)}`,
        prefix: 'order:',
        expects: 'record',
        ...options,
      })
      this.setMessageInfo({ value: reply })
      this.refreshMsgProcessState(reply.data)
      return reply
    },
    async sendMsg(payload: ApiActionPayload<Partial<TaskMessage>>): Promise<void> {
      await requestRaw(payload, {
        url: ApiEndpoints.PRD_TASK_MSG_URL,
        method: 'post',
        prefix: 'message:',
        confirmResend: CONFIRM_RESEND,
        findSimilar: findSimilarReports,
      })
    },
    async cancelReport(payload: ApiActionPayload<{ processRemark: string }>): Promise<void> {
      await changeMessageState(payload, ApiEndpoints.PRD_TASK_MSG_URL_CANCEL, 'ptms_cancelled')
    },
    async processMsg(payload: ApiActionPayload): Promise<void> {
      await changeMessageState({ ...payload, data: undefined }, ApiEndpoints.PRD_TASK_MSG_URL_PROCESS, 'ptms_processed')
    },
    /** Marks all of the user's system messages as read. */
    async batchProcessMsg(payload: ApiActionPayload): Promise<void> {
      await requestRaw(payload, {
        url: `${ApiEndpoints.PRD_TASK_MSG_BATCH_IGNORE_USER_URL}/${encodePathSegment(payload.id)}`,
        method: 'put',
        prefix: 'message:',
        data: null,
      })
    },

    /** Shows no error message, because the next poll or push message updates the count. */
    async fetchMsgForBadge(payload: ListPayload): Promise<void> {
      const reply = await requestUserMessages(payload, ApiEndpoints.PRD_TASK_MSG_USER_MESSAGE_URL, {
        forSession: true,
        expects: 'envelope',
        tip: false,
      })
      this.setMessageUnreadNum({ value: reply })
    },

    clearMessages(): void {
      this.messages = null
    },
    setMsgs({ value }: Value<Messages>): void {
      this.messages ??= emptyList()
      setRows(this.messages, value)
    },
    appendMsg({ value }: Value<Messages>): void {
      this.messages ??= emptyList()
      appendRows(this.messages, value)
    },
    fetchMsgForRefresh(payload: ListPayload): Promise<Messages> {
      return storeResponse(requestUserMessages(payload, ApiEndpoints.PRD_TASK_MSG_USER_MESSAGE_URL), this.setMsgs)
    },
    /** Loads the next page, like all actions here whose names end in `ByFilter`. */
    fetchMsgByFilter(payload: ListPayload): Promise<Messages> {
      return storeResponse(requestUserMessages(payload, ApiEndpoints.PRD_TASK_MSG_USER_MESSAGE_URL), this.appendMsg)
    },

    setReports({ value }: Value<Messages>): void {
      setRows(this.reports, value)
    },
    appendReports({ value }: Value<Messages>): void {
      appendRows(this.reports, value)
    },
    fetchReportsForRefresh(payload: ListPayload): Promise<Messages> {
      return storeResponse(requestUserMessages(payload, ApiEndpoints.PRD_TASK_MSG_USER_REPORT_URL), this.setReports)
    },
    fetchReportsByFilter(payload: ListPayload): Promise<Messages> {
      return storeResponse(requestUserMessages(payload, ApiEndpoints.PRD_TASK_MSG_USER_REPORT_URL), this.appendReports)
    },

    setHistoryMsg({ value }: Value<Messages>): void {
      setRows(this.history, value)
    },
    appendHistoryMsg({ value }: Value<Messages>): void {
      appendRows(this.history, value)
    },
    fetchHistoryForRefresh(payload: ListPayload): Promise<Messages> {
      return storeResponse(requestAllMessages(payload), this.setHistoryMsg)
    },
    fetchHistoryByFilter(payload: ListPayload): Promise<Messages> {
      return storeResponse(requestAllMessages(payload), this.appendHistoryMsg)
    },

    setSubscriptions({ value }: Value<Messages>): void {
      setRows(this.subscriptions, value)
    },
    appendSubscripion({ value }: Value<Messages>): void {
      appendRows(this.subscriptions, value)
    },
    fetchSubscripionForRefresh(payload: ListPayload): Promise<Messages> {
      return storeResponse(requestAllMessages(payload), this.setSubscriptions)
    },
    fetchSubscripionByFilter(payload: ListPayload): Promise<Messages> {
      return storeResponse(requestAllMessages(payload), this.appendSubscripion)
    },
  },
})

/** Requests the messages or reports of one user for their current role group. */
function requestUserMessages(
  payload: ListPayload,
  url: string,
  options?: Pick<RequestOptions, 'forSession' | 'expects' | 'tip'>,
): Promise<Messages> {
  return request<TaskMessage[]>(payload, {
    url: `${url}/${encodePathSegment(payload.id)}`,
    prefix: 'message:',
    data: { ...payload.data, rolegroup: useLoginStore().getUserRoleGroup?.name ?? '' },
    expects: 'rows',
    ...options,
  })
}

/** Finds the user's newest reports about the same record, without the withdrawn ones. */
async function findSimilarReports(sent: Partial<TaskMessage>): Promise<SimilarRecord[]> {
  const { type, body, attachments, taskID, subtaskID, carID } = sent
  const payload = { id: useLoginStore().getUserId, data: { sort: '-createTime', limit: 10 } }
  const { data } = await requestUserMessages(payload, ApiEndpoints.PRD_TASK_MSG_USER_REPORT_URL, SILENT_READ)
  return data
    .filter((report) => report.state !== 'ptms_cancelled' && matchesSent(report, { taskID, subtaskID, carID }))
    .map((report) => ({
      createTime: report.createTime,
      isSame: matchesSent(report, { type, body, attachments }),
      description: `${describeReport(report)}。如需修改，请先在消息中撤销反馈`,
    }))
}

/** Returns the type of a report and the beginning of its text, such as "方量回报申请 方量追加15方". */
function describeReport({ type, title, body = '' }: TaskMessage): string {
  const reportType = (ReportTypes as Partial<Record<string, ReportType>>)[type]
  return `${reportType?.title ?? title} ${body.split(/[,，。]/)[0]}`
}

function requestAllMessages(payload: ListPayload): Promise<Messages> {
  return request<TaskMessage[]>(payload, { url: ApiEndpoints.PRD_TASK_MSG_URL, prefix: 'message:', expects: 'rows' })
}

/** Marks a message or report as processed or cancelled, and updates it in the lists. */
async function changeMessageState(payload: ApiActionPayload, base: string, to: TaskMessage['state']): Promise<void> {
  const { messages, reports, history, refreshMsgProcessState } = useMessageStore()
  const url = `${base}/${encodePathSegment(payload.id)}`
  const shownMessages = [messages, reports, history].flatMap((list) => list?.data ?? [])
  async function read() {
    const options = {
      url: `${ApiEndpoints.PRD_TASK_MSG_URL}/${encodePathSegment(payload.id)}`,
      expects: 'record',
    } as const
    return (await request<TaskMessage>({}, { ...options, prefix: 'message:', ...SILENT_READ })).data
  }
  const seen = shownMessages.find(({ taskMsgID }) => taskMsgID === payload.id)?.state
  const findOutcome = findTransitionOutcome({
    seen,
    to,
    read,
    show: refreshMsgProcessState,
    stateOf: ({ state }) => state,
  })
  const reply = await request<TaskMessage>(payload, {
    url,
    method: 'put',
    prefix: 'message:',
    expects: 'record',
    findOutcome,
  })
  refreshMsgProcessState(reply.data)
}
