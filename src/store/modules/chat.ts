import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { ChatConnection, hiddenTopics, unhideTopic, type ChatTopic } from '@/platform/chat/client'
import { emptyList, setRows } from '../actions/lists'
import { request, requestRaw } from '../requests/request'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, ListPayload, Value } from '../types'
import type { UserRecord } from '../records/user'
import type { ChatPeer, ChatAccount } from '../records/chat'

interface ChatAccountsReply {
  imAccounts: (ChatAccount | undefined)[]
}

/** A role whose members the user may chat with. */
interface ContactRole {
  config_item_value: string
}

type Contacts = ApiEnvelope<UserRecord[]>

const CONTACTS_REQUEST = { url: ApiEndpoints.USERS_LIST_URL, prefix: 'chat:', expects: 'rows', tip: false } as const

/** Chat accounts, conversations and contacts. The actions show no error messages; their callers may do so. */
export const useChatStore = defineStore('chat', {
  state: () => ({
    account: { userID: '', userName: '', pwd: '', userAccount: '' } as ChatAccount,
    orderAccounts: [] as ChatPeer[],
    usersAccounts: [] as ChatPeer[],
    topicList: [] as ChatTopic[],
    onlineList: [] as string[],
    contacts: emptyList<UserRecord>(),
    configDtl: [] as ContactRole[],
    roleOID: [] as object[],
  }),

  getters: {
    getTinodeAccount: (state) => (state.account.userID ? state.account : undefined),
    getTinodeOrderAccountList: (state) => state.orderAccounts,
    getTinodeUsersAccountList: (state) => state.usersAccounts,
    getTopicList: (state) => state.topicList,
    getOnlineList: (state) => state.onlineList,
    getContacts: (state) => state.contacts.data,
    getContactsTotal: (state) => state.contacts.total ?? undefined,
    getConfigDtl: (state) => state.configDtl,
    getRoleOID: (state) => state.roleOID,
  },

  actions: {
    setTinodeAccount({ value }: Value<ChatAccount>): void {
      this.account = value
    },
    /** Rejects with "no account" if the user has no chat account yet. */
    async fetchTinodeAccount(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await request<ChatAccount | undefined>(payload, {
        url: ApiEndpoints.IM_ACCOUNT_URL,
        prefix: 'chat:',
        tip: false,
        forSession: true,
      })
      if (!reply.data) throw new Error('no account')
      this.setTinodeAccount({ value: reply.data })
    },
    async createTinodeAccount(payload: ApiActionPayload<ChatAccount>): Promise<void> {
      const options = { method: 'post', prefix: 'chat:', tip: false, affectsRecords: false, sendsInput: false } as const
      await requestRaw(payload, { url: ApiEndpoints.IM_ACCOUNT_URL, ...options })
    },

    setTinodeOrderAccount({ value }: Value<ChatPeer[]>): void {
      this.orderAccounts = value
    },
    fetchTinodeAccountByOrder(payload: ApiActionPayload<{ taskID: string }>): Promise<ChatPeer[]> {
      return storeResponse(requestPeers(payload, ApiEndpoints.IM_ACCOUNT_ORDER_URL), this.setTinodeOrderAccount)
    },
    setTinodeUsersAccount({ value }: Value<ChatPeer[]>): void {
      this.usersAccounts = value
    },
    fetchTinodeAccountByUsers(payload: ApiActionPayload<{ userOIDs: string[] }>): Promise<ChatPeer[]> {
      return storeResponse(requestPeers(payload, ApiEndpoints.IM_ACCOUNT_USERS_URL), this.setTinodeUsersAccount)
    },

    setTopicList({ value }: Value<ChatTopic[]>): void {
      this.topicList = value
    },
    async fetchTopicList2(): Promise<void> {
      const { client } = ChatConnection
      if (!client?.connected) throw new Error('chat not connected')
      const topics = await client.fetchTopicList()
      // Hidden conversations may have received messages while the app was closed.
      for (const { topic, unread } of topics) if (unread) unhideTopic(client.userID, topic)
      const hidden = hiddenTopics(client.userID)
      this.setTopicList({ value: topics.filter(({ topic }) => !hidden.includes(topic)) })
    },
    setOnlineList({ value }: Value<string[]>): void {
      this.onlineList = value
    },
    async fetchOnlineList(): Promise<void> {
      this.setOnlineList({ value: [...(ChatConnection.client?.onlineList ?? [])] })
    },

    setContacts({ value }: Value<Contacts>): void {
      setRows(this.contacts, value)
    },
    appendContacts({ value }: Value<Contacts>): void {
      this.contacts.data.push(...value.data)
    },
    async fetchAllContacts(payload: ListPayload): Promise<Contacts> {
      return this.fetchContactsForRefresh(payload)
    },
    fetchContactsForRefresh(payload: ListPayload): Promise<Contacts> {
      return storeResponse(request<UserRecord[]>(payload, CONTACTS_REQUEST), this.setContacts)
    },
    fetchContactsForAppend(payload: ListPayload): Promise<Contacts> {
      return storeResponse(request<UserRecord[]>(payload, CONTACTS_REQUEST), this.appendContacts)
    },

    setConfigDtl({ value }: Value<ApiEnvelope<ContactRole[]>>): void {
      this.configDtl = value.data
    },
    async fetchConfigDtl(payload: ApiActionPayload<{ code: string; key: string[] }>): Promise<void> {
      const reply = await request<ContactRole[]>(payload, {
        url: ApiEndpoints.CONFIG_CONFIG_DTL_URL,
        prefix: 'chat:',
        expects: 'rows',
        tip: false,
      })
      this.setConfigDtl({ value: reply })
    },
    setRoleOID({ value }: Value<ApiEnvelope<object[]>>): void {
      this.roleOID = value.data
    },
    async fetchRoleOID(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await request<object[]>(payload, {
        url: ApiEndpoints.ROLES_URL,
        prefix: 'chat:',
        expects: 'rows',
        forSession: true,
        tip: false,
      })
      this.setRoleOID({ value: reply })
    },
  },
})

/** Requests other users' chat accounts. Removes the passwords, which the server includes in its response. */
async function requestPeers(payload: ApiActionPayload, url: string): Promise<ChatPeer[]> {
  const reply = await requestRaw<ChatAccountsReply>(payload, {
    url,
    method: 'post',
    prefix: 'chat:',
    readOnly: true,
    tip: false,
  })
  return reply.imAccounts
    .filter((account) => account !== undefined)
    .map(({ userID, userName, userAccount }) => ({ userID, userName, userAccount }))
}
