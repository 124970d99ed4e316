import type { ServerResponse, Tinode, Topic } from 'tinode-sdk'
import { extendTimeout } from '@/platform/chat/connect'
import type { ChatMember, ChatTopic } from '@/platform/chat/types'
import { DebugLog } from '@/util/debugLog'

/** Messages per page. */
export const PAGE_SIZE = 10

/** Loads the user's conversations from their "me" topic. */
export function fetchTopicList(me: Topic): Promise<ChatTopic[]> {
  return loadSubscriptions(me)
}

export function fetchMembers(conversation: Topic): Promise<ChatMember[]> {
  return loadSubscriptions(conversation)
}

async function loadSubscriptions(topic: Topic): Promise<(ChatTopic & ChatMember)[]> {
  await ensureSubscribed(topic)
  const response = await topic.getMeta(topic.startMetaQuery().withSub().build())
  return ('sub' in response && response.sub) || []
}

/** Creates a group. If a member can't be invited, it deletes the group and throws an error. */
export async function createGroupTopic(tinode: Tinode, members: readonly string[], name: string): Promise<Topic> {
  const topic = tinode.getTopic(tinode.newGroupTopicName())
  await topic.subscribe()
  await topic.setMeta({ desc: { public: { fn: name } } })
  try {
    await Promise.all(members.map((member) => topic.invite(member)))
  } catch (error) {
    DebugLog.log(error)
    topic.delTopic(true).catch(DebugLog.log)
    throw new Error('未能邀请全部成员，请重试')
  }
  return topic
}

export async function sendTextMessage(topic: Topic, text: string): Promise<ServerResponse> {
  await ensureSubscribed(topic)
  // Set the text afterwards, because `createMessage` treats asterisks and underscores as markup.
  return requireResponse(topic.publishMessage({ ...topic.createMessage('', false), content: text }))
}

/** Sends a JPEG picture, given as base-64 text. */
export async function sendPicMessage(
  topic: Topic,
  data: string,
  { name, ...size }: { width?: number; height?: number; name?: string } = {},
): Promise<ServerResponse> {
  const { Drafty } = await import('tinode-sdk')
  const document = Drafty.insertImage(null, 0, { mime: 'image/jpeg', bits: data, filename: name, ...size })
  await ensureSubscribed(topic)
  // Other chat clients expect a picture as a message inside a message.
  return requireResponse(extendTimeout(topic, topic.publish(topic.createMessage(document, false), false)))
}

/** Loads the last `count` messages of a range. Resolves after the topic's `onData` handler has received them. */
export async function fetchMessages(
  topic: Topic,
  count: number,
  { since, before }: { since?: number; before?: number } = {},
): Promise<void> {
  await ensureSubscribed(topic)
  await extendTimeout(topic, topic.getMeta(topic.startMetaQuery().withData(since, before, count).build()))
  // The chat library calls the handler shortly after the messages have arrived.
  await new Promise((resolve) => setTimeout(resolve))
}

export async function removeMember(group: Topic, userID: string): Promise<void> {
  await ensureSubscribed(group)
  await group.delSubscription(userID)
}

/** Deletes the group for all members if the user owns it. Otherwise the user only leaves it. */
export async function leaveGroup(group: Topic, isOwner: boolean): Promise<void> {
  await ensureSubscribed(group)
  await (isOwner ? group.delTopic(true) : group.leave(true))
}

/** Stops receiving messages of the conversation without leaving it, unless the user has opened it again. */
export function closeTopic(topic: Topic): void {
  runInOrder(topic, async () => topic.isSubscribed() && !topic.onData && topic.leave(false)).catch(DebugLog.log)
}

function ensureSubscribed(topic: Topic): Promise<unknown> {
  return runInOrder(topic, async () => topic.isSubscribed() || topic.subscribe())
}

const pendingChanges = new WeakMap<Topic, Promise<unknown>>()

/**
 * Runs a subscribe or leave call after the earlier ones for the same topic have finished. Otherwise a user who quickly
 * reopens a conversation would receive no messages.
 */
function runInOrder(topic: Topic, change: () => Promise<unknown>): Promise<unknown> {
  const next = (pendingChanges.get(topic) ?? Promise.resolve()).then(change)
  pendingChanges.set(
    topic,
    next.catch(() => undefined),
  )
  return next
}

/** Rejects if the chat server has not confirmed a message. The server may still have received it. */
async function requireResponse(sending: Promise<ServerResponse | undefined>): Promise<ServerResponse> {
  const response = await sending
  if (!response) throw new Error('The message did not go out')
  return response
}
