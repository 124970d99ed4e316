import type { Tinode, Topic, TopicMessage } from 'tinode-sdk'
import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import type { ScreenNavigation } from '@/app/useScreen'
import { useTimedRefresh } from '@/common/page/useTimedRefresh'
import { chatAPI } from '@/flow/chat/connection'
import { fetchMembers, fetchMessages, closeTopic, PAGE_SIZE } from '@/flow/chat/conversations'
import { funcInitTinode } from '@/flow/chat/steps'
import type { ChatMember } from '@/platform/chat/types'
import { useTinodeStore } from '@/store/modules/tinodeStore'
import { alertUser } from '@/ui/alert'
import { DebugLog } from '@/util/debugLog'

/** Interval between checks of the connection, in ms. */
const POLL_INTERVAL_MS = 5000

export type Conversation = ReturnType<typeof useConversation>

interface Sent {
  /** Undefined for a picture. */
  text?: string
  /** Sequence number of the newest message before this one. */
  after: number
}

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
  const own = computed(() => chatAPI.tinodeAccount?.userID ?? '')
  const cacheID = computed(() => (isGroup ? topicID : topicID + own.value))
  const messages = computed(() => cache.getTinodeStore.find(({ id }) => id === cacheID.value)?.value ?? [])
  const newest = () => Math.max(0, ...messages.value.map(({ seq }) => seq))

  const members = ref<ChatMember[]>([])
  /** Sequence number of the last message that the other person has read. */
  const readUpTo = ref(0)
  const isLoading = ref(true)
  let topic: Topic | undefined
  let joined: Promise<void> | undefined
  let isHere = true
  /** Number of times that the conversation has been loaded: once for each connection. */
  let joins = 0

  async function join(client: Tinode): Promise<void> {
    const known = newest()
    topic = client.getTopic(topicID)
    topic.onData = (message) => message?.from && take(message)
    topic.onInfo = ({ what, from, seq }) => {
      // The other person also reports older messages when they view them again, so use the highest number.
      if (what === 'read' && from === topicID) readUpTo.value = Math.max(readUpTo.value, seq)
    }
    try {
      await Promise.all([loadMembers(), fetchMessages(topic, PAGE_SIZE, { since: known + 1 })])
    } finally {
      dropMessagesBeforeGap()
    }
    if ((isGroup && !known) || messages.value.length < PAGE_SIZE) await loadOlder()
    joins += 1
  }

  async function loadMembers(): Promise<void> {
    if (!topic || !isHere) return
    members.value = await fetchMembers(topic)
    const peer = members.value.find(({ user }) => user === topicID)
    readUpTo.value = Math.max(readUpTo.value, peer?.read ?? 0)
  }

  function take(message: TopicMessage): void {
    const isNew = topic?.isNewMessage(message.seq)
    if (isNew) topic?.noteRead(message.seq)
    if (!messages.value.some(({ seq }) => seq === message.seq)) {
      cache.storeOneTinodeMsg({ id: cacheID.value, msg: message })
    }
    const isKnown = !members.value.length || members.value.some(({ user }) => user === message.from)
    if (isNew && !isKnown) loadMembers().catch(DebugLog.log)
  }

  /**
   * Drops the messages before a gap; `loadOlder` loads them again. A gap appears if more than one page was missed, or
   * if the connection broke while loading, because the newest messages arrive first.
   */
  function dropMessagesBeforeGap(): void {
    const latest = [...messages.value].sort((a, b) => b.seq - a.seq)
    const gap = latest.findIndex(({ seq }, at) => seq !== newest() - at)
    if (gap > 0) cache.storeAllTinodeMsg({ id: cacheID.value, value: latest.slice(0, gap) })
  }

  async function loadOlder(): Promise<void> {
    const [before] = messages.value.map(({ seq }) => seq).sort((a, b) => a - b)
    if (topic && isHere && before !== 1) await fetchMessages(topic, PAGE_SIZE, { before })
  }

  /** Sends something to the conversation; rejects if that fails. */
  async function say(send: (topic: Topic) => Promise<unknown>): Promise<void> {
    await joined?.catch(() => undefined)
    if (!topic) throw new Error('The conversation is not open')
    await send(topic)
    if (!isHere) closeTopic(topic)
  }

  /** The last text message that got no response. It may still arrive when the connection is back. */
  const unconfirmedMessage = shallowRef<Sent>()
  const arrivedLate = computed(() =>
    unconfirmedMessage.value && hasArrived(unconfirmedMessage.value) ? unconfirmedMessage.value.text : undefined,
  )

  function hasArrived({ text, after }: Sent): boolean {
    const isIt = (content: unknown) => (text === undefined ? typeof content !== 'string' : content === text)
    return messages.value.some(({ seq, from, content }) => seq > after && from === own.value && isIt(content))
  }

  /**
   * Sends a message; `text` is undefined for a picture. If the request fails but the message appears in the
   * conversation, it counts as sent.
   */
  async function write(send: (topic: Topic) => Promise<unknown>, text?: string): Promise<void> {
    // Wait until the conversation has loaded. Otherwise the user's earlier messages would look like new ones.
    await joined?.catch(() => undefined)
    if (text && text === arrivedLate.value) return
    const [sent, before, isFollowed] = [{ text, after: newest() }, joins, chatAPI.isOpen && joins > 0]
    try {
      await say(send)
      // The same text has now been sent, so the user no longer needs to know about the failed try.
      if (text === unconfirmedMessage.value?.text) unconfirmedMessage.value = undefined
    } catch (error) {
      if (!isFollowed) throw error
      // Wait up to ten seconds for the connection to come back.
      const isDue = () => isHere && joins === before && !hasArrived(sent)
      for (let waits = 0; waits < 50 && isDue(); waits += 1) await new Promise((go) => setTimeout(go, 200))
      if (hasArrived(sent)) return
      if (text) unconfirmedMessage.value = sent
      throw error
    }
  }

  const signIn = useTimedRefresh(() => funcInitTinode(), POLL_INTERVAL_MS)

  /** Signs in. If the conversation can't start, tells the user, closes the screen and resolves to false. */
  async function begin(): Promise<boolean> {
    if (name && topicID) await signIn()
    if (name && topicID && own.value) return true
    await alertUser({ title: '发起失败', message: '获取信息失败', kind: 'error', closesAfter: 1200 })
    screen.goBack()
    return false
  }

  watch(
    () => (chatAPI.isOpen ? chatAPI.tinode : undefined),
    (client) => {
      if (!client || !name || !topicID) return
      joined = join(client)
      joined.catch(DebugLog.log).finally(() => (isLoading.value = false))
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(() => {
    isHere = false
    if (!topic) return
    Object.assign(topic, { onData: undefined, onInfo: undefined })
    closeTopic(topic)
  })

  return {
    begun: begin(),
    own,
    messages,
    members,
    readUpTo,
    isLoading,
    /** False while the connection is lost. */
    isOnline: computed(() => chatAPI.isOpen),
    unconfirmedMessage,
    /** The unconfirmed text, once it has arrived after all. */
    arrivedLate,
    loadMembers,
    loadOlder,
    say,
    write,
  }
}
