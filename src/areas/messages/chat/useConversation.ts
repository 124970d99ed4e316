import type { Tinode, Topic, TopicMessage } from 'tinode-sdk'
import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import type { ScreenNavigation } from '@/app/useScreen'
import { useTimedRefresh } from '@/common/page/useTimedRefresh'
import { chatAPI } from '@/flow/chat/connection'
import { fetchMembers, fetchMessages, closeTopic, PAGE_SIZE } from '@/flow/chat/conversations'
import { funcInitTinode } from '@/flow/chat/steps'
import type { ChatMember } from '@/platform/chat/types'
import { useTinodeStore } from '@/store/modules/tinodeStore'
import type { SentMessage } from '@/store/records/chat'
import { currentSession } from '@/store/session/session'
import { alertUser } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'

/** Interval between checks of the connection. */
const POLL_INTERVAL_MS = 5000

export type Conversation = ReturnType<typeof useConversation>

/**
 * Loads the messages of one conversation while its screen is open, and sends new ones. Signs in to the chat, and joins
 * the conversation again after each lost connection.
 */
export function useConversation(
  screen: ScreenNavigation,
  /** `topicID` is the chat user ID of the peer, or the name of the group's topic. */
  { name = '', topicID = '', isGroup = false }: { name?: string; topicID?: string; isGroup?: boolean },
) {
  const cache = useTinodeStore()
  const session = currentSession()
  const ownUserID = computed(() => chatAPI.tinodeAccount?.userID ?? '')
  const cacheID = computed(() => (isGroup ? topicID : topicID + ownUserID.value))
  const messages = computed(() => cache.getTinodeStore.find(({ id }) => id === cacheID.value)?.value ?? [])
  const getNewestSeq = () => Math.max(0, ...messages.value.map(({ seq }) => seq))
  const getOldestSeq = () => Math.min(...messages.value.map(({ seq }) => seq))

  const members = ref<ChatMember[]>([])
  /** Sequence number of the last message that the other person has read; undefined until the members have loaded. */
  const readUpTo = ref<number>()
  const isLoading = ref(true)
  let topic: Topic | undefined
  let joining: Promise<void> | undefined
  let isScreenOpen = true
  /** Number of times that the conversation has been loaded: once for each connection. */
  let joins = 0
  /** True until all unread messages have loaded. Only then are they reported as read. */
  let isLoadingUnread = true
  /** Whether the latest message is in view. `ConversationView` updates this when the user scrolls. */
  const isAtEnd = ref(true)

  async function join(client: Tinode): Promise<void> {
    const lastSeq = getNewestSeq()
    isLoadingUnread = true
    topic = client.getTopic(topicID)
    topic.onData = (message) => message?.from && storeMessage(message)
    topic.onInfo = ({ what, from, seq }) => {
      // The other person also reports older messages when they view them again, so use the highest number.
      if (what === 'read' && from === topicID) readUpTo.value = Math.max(readUpTo.value ?? 0, seq)
    }
    try {
      await Promise.all([loadMembers(), fetchMessages(topic, PAGE_SIZE, { since: lastSeq + 1 })])
    } finally {
      dropMessagesBeforeGap()
    }
    // A group that has no cached messages opens with two pages.
    if ((isGroup && !lastSeq) || messages.value.length < PAGE_SIZE) await loadOlder()
    joins += 1
    // The user can already write meanwhile.
    loadUnread(topic).catch(DebugLog.log)
  }

  /** Loads page after page until the first unread message has arrived. */
  async function loadUnread(current: Topic): Promise<void> {
    const { read = 0 } = members.value.find(({ user }) => user === ownUserID.value) ?? {}
    let previous = Infinity
    while (getOldestSeq() > read + 1 && getOldestSeq() < previous) {
      previous = getOldestSeq()
      await loadOlder()
      // The user has left, or a new connection has started to load the messages.
      if (!isScreenOpen || topic !== current) return
    }
    isLoadingUnread = false
    reportRead()
  }

  async function loadMembers(): Promise<void> {
    if (!topic || !isScreenOpen) return
    members.value = await fetchMembers(topic)
    const peer = members.value.find(({ user }) => user === topicID)
    readUpTo.value = Math.max(readUpTo.value ?? 0, peer?.read ?? 0)
  }

  function storeMessage(message: TopicMessage): void {
    const isNew = topic?.isNewMessage(message.seq)
    if (!messages.value.some(({ seq }) => seq === message.seq)) {
      cache.storeOneTinodeMsg({ id: cacheID.value, msg: message })
    }
    if (isNew) reportRead()
    const isFromMember = !members.value.length || members.value.some(({ user }) => user === message.from)
    if (isNew && !isFromMember) loadMembers().catch(DebugLog.log)
  }

  /** Tells the server that the user has read all messages, unless the latest ones are out of view. */
  function reportRead(): void {
    const isInView = isAtEnd.value && !document.hidden
    if (isInView && !isLoadingUnread && messages.value.length) topic?.noteRead(getNewestSeq())
  }
  watch(isAtEnd, reportRead)
  document.addEventListener('visibilitychange', reportRead)

  /**
   * Drops the messages before a gap; `loadOlder` loads them again. A gap appears if more than one page was missed, or
   * if the connection broke while loading, because the newest messages arrive first.
   */
  function dropMessagesBeforeGap(): void {
    const latest = [...messages.value].sort((a, b) => b.seq - a.seq)
    const gap = latest.findIndex(({ seq }, index) => seq !== getNewestSeq() - index)
    if (gap > 0) cache.storeAllTinodeMsg({ id: cacheID.value, value: latest.slice(0, gap) })
  }

  async function loadOlder(): Promise<void> {
    const before = messages.value.length ? getOldestSeq() : undefined
    if (topic && isScreenOpen && before !== 1) await fetchMessages(topic, PAGE_SIZE, { before })
  }

  /** Runs an action on the conversation, such as sending a message. Waits until the conversation has loaded. */
  async function runOnTopic(action: (topic: Topic) => Promise<unknown>): Promise<void> {
    await joining?.catch(() => undefined)
    if (!topic) throw new Error('The conversation is not open')
    await action(topic)
    if (!isScreenOpen) closeTopic(topic)
  }

  /** The last text message whose request failed. If only the response was lost, the message may still arrive. */
  const unconfirmedMessage = shallowRef<SentMessage>()
  const lateArrival = computed(() =>
    unconfirmedMessage.value && hasArrived(unconfirmedMessage.value) ? unconfirmedMessage.value.text : undefined,
  )

  function hasArrived({ text, after }: SentMessage): boolean {
    const isSameContent = (content: unknown) => (text === undefined ? typeof content !== 'string' : content === text)
    return messages.value.some(
      ({ seq, from, content }) => seq > after && from === ownUserID.value && isSameContent(content),
    )
  }

  /** The text message that is being sent. */
  let textInFlight: SentMessage | undefined

  /**
   * Sends a message; `text` is undefined for a picture. If the request fails but the message appears in the
   * conversation, it counts as sent.
   */
  async function sendMessage(send: (topic: Topic) => Promise<unknown>, text?: string): Promise<void> {
    const sent = { text, after: Number.MAX_SAFE_INTEGER }
    // The user may leave before the conversation has loaded.
    if (text) textInFlight = sent
    // Wait until it has loaded. Otherwise the user's earlier messages would look like new ones.
    await joining?.catch(() => undefined)
    if (joins) sent.after = getNewestSeq()
    const [joinsBefore, wasConnected] = [joins, chatAPI.isOpen && joins > 0]
    try {
      // The user is retrying a message that has arrived meanwhile. Don't send it twice.
      if (text && text === lateArrival.value) return
      await runOnTopic(send)
      // The same text has now been sent, so the user no longer needs to know about the failed attempt.
      if (text === unconfirmedMessage.value?.text) unconfirmedMessage.value = undefined
    } catch (error) {
      if (!wasConnected) throw error
      // Wait up to ten seconds for the connection to come back.
      const isWaiting = () => isScreenOpen && joins === joinsBefore && !hasArrived(sent)
      for (let waits = 0; waits < 50 && isWaiting(); waits += 1)
        await new Promise((resolve) => setTimeout(resolve, 200))
      if (hasArrived(sent)) return
      if (text) unconfirmedMessage.value = sent
      throw error
    } finally {
      if (text) textInFlight = undefined
    }
  }

  /** Keeps the text of the input until the user opens the conversation again. */
  function saveDraft(text: string): void {
    // Don't keep it for the next user.
    if (session !== currentSession()) return
    cache.saveDraft(topicID, { text, unconfirmed: textInFlight ?? unconfirmedMessage.value })
  }

  const signIn = useTimedRefresh(() => funcInitTinode(), POLL_INTERVAL_MS)

  /** Signs in. If the conversation can't start, tells the user, closes the screen and resolves to false. */
  async function start(): Promise<boolean> {
    if (name && topicID) await signIn()
    if (name && topicID && ownUserID.value) return true
    // The user may have left while the app was connecting.
    if (!isScreenOpen) return false
    await alertUser({ title: '发起失败', message: '获取信息失败', kind: 'error', closesAfter: 1200 })
    screen.goBack()
    return false
  }

  watch(
    () => (chatAPI.isOpen ? chatAPI.tinode : undefined),
    (client) => {
      if (!client || !name || !topicID) return
      joining = join(client)
      joining.catch(DebugLog.log).finally(() => (isLoading.value = false))
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(() => {
    isScreenOpen = false
    document.removeEventListener('visibilitychange', reportRead)
    if (!topic) return
    Object.assign(topic, { onData: undefined, onInfo: undefined })
    closeTopic(topic)
  })

  return {
    started: start(),
    ownUserID,
    messages,
    members,
    readUpTo,
    isLoading,
    isAtEnd,
    /** False while there is no connection to the chat. */
    isOnline: computed(() => chatAPI.isOpen),
    unconfirmedMessage,
    /** The unconfirmed text, once it has arrived after all. */
    lateArrival,
    loadMembers,
    loadOlder,
    runOnTopic,
    sendMessage,
    getDraft: () => cache.drafts[topicID],
    saveDraft,
  }
}
