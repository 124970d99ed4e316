import type { Answer, Tinode, Topic } from 'tinode-sdk'
import type { ChatMember, ChatTopic } from '@/platform/chat/types'

/** Messages a page. */
export const PAGE = 10

/** The user's conversations, by the "me" topic. */
export function fetchTopicList(me: Topic): Promise<ChatTopic[]> {
  return subscriptionsOf(me)
}

export function fetchMembers(group: Topic): Promise<ChatMember[]> {
  return subscriptionsOf(group)
}

async function subscriptionsOf(topic: Topic): Promise<(ChatTopic & ChatMember)[]> {
  await subscribed(topic)
  const answer = await topic.getMeta(topic.startMetaQuery().withSub().build())
  return ('sub' in answer && answer.sub) || []
}

/** Opens the conversation with one person; its first messages come through the topic's handlers. */
export async function createP2PTopic(client: Tinode, userID: string): Promise<Topic> {
  const topic = client.getTopic(userID)
  await topic.subscribe(topic.startMetaQuery().withLaterSub().withLaterData(PAGE).withLaterDesc().build())
  return topic
}

export async function createGroupTopic(client: Tinode, members: readonly string[], name: string): Promise<Topic> {
  const topic = client.getTopic(client.newGroupTopicName())
  await topic.subscribe()
  await topic.setMeta({ desc: { public: { fn: name } } })
  for (const member of members) topic.invite(member).catch(() => undefined)
  return topic
}

export async function sendTextMessage(topic: Topic, text: string): Promise<Answer> {
  return send(await subscribed(topic), text)
}

/** Sends a JPEG picture, given as base-64 text. */
export async function sendPicMessage(
  topic: Topic,
  data: string,
  { name, ...size }: { width?: number; height?: number; name?: string } = {},
): Promise<Answer> {
  const { Drafty } = await import('tinode-sdk')
  const document = Drafty.insertImage(null, 0, { mime: 'image/jpeg', bits: data, filename: name, ...size })
  // All clients know a picture as a message within a message.
  return send(await subscribed(topic), topic.createMessage(document, false))
}

/** Asks for one more page; it has gone through the topic's handlers when this settles. */
export async function fetchMessages(topic: Topic, count: number, forward = false): Promise<void> {
  await subscribed(topic)
  const query = topic.startMetaQuery()
  await topic.getMeta((forward ? query.withLaterData(count) : query.withEarlierData(count)).build())
  // The chat client hands messages on a moment after they have come.
  await new Promise((go) => setTimeout(go))
}

async function subscribed(topic: Topic): Promise<Topic> {
  if (!topic.isSubscribed()) await topic.subscribe()
  return topic
}

async function send(topic: Topic, content: string | object): Promise<Answer> {
  const answer = await topic.publish(content, false)
  if (!answer) throw new Error('The message did not go out')
  return answer
}
