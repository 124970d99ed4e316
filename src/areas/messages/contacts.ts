import { chatAPI } from '@/flow/chat/connection'
import { createGroupTopic } from '@/flow/chat/conversations'
import { funcInitTinode } from '@/flow/chat/steps'
import type { ChatPeer } from '@/store/records/chat'
import { sortName } from '@/util/sortName'

/** The order or waybill that a conversation is about. */
interface Subject {
  taskDetailID?: string
  taskID?: string
  taskNo?: string
  taskDetailNo?: string
}

export function getConversationSubject(record: object | null = null) {
  const { taskDetailID, taskID = '', taskNo = '', taskDetailNo = '' }: Subject = record ?? {}
  return { id: taskDetailID ?? taskID, taskID, taskNo, taskDetailNo }
}

/** Returns the people sorted by name. Leaves out the user, and anybody else with the same name. */
export function othersByName(peers: readonly ChatPeer[], ownName: string | undefined): ChatPeer[] {
  const others = peers.filter(({ userName }) => userName !== ownName)
  return others.sort((a, b) => sortName(a.userName, b.userName))
}

/** Signs in to the chat, creates a group with these people, and returns its ID. */
export async function createGroup(userIDs: readonly string[], name: string): Promise<string> {
  await funcInitTinode()
  if (!chatAPI.tinode || !chatAPI.isOpen) throw new Error('获取信息失败')
  return (await createGroupTopic(chatAPI.tinode, userIDs, name)).name
}
