import { defineStore } from 'pinia'
import type { ChatDraft, ChatMessage } from '../records/chat'

/**
 * The messages of one conversation. For a group, its id is the topic name. For two people, it consists of their chat
 * user ids: first that of the other person, then the user's own.
 */
interface ChatCacheEntry {
  id: string
  value: ChatMessage[]
}

/**
 * Keeps chat messages and unsent texts until the app closes or the session ends, so that a reopened conversation shows
 * them immediately.
 */
export const useTinodeStore = defineStore('tinodeStore', {
  state: () => ({
    data: [] as ChatCacheEntry[],
    /** By the chat user ID of the other person, or by the topic name of the group. */
    drafts: {} as Record<string, ChatDraft>,
  }),

  getters: {
    getTinodeStore: (state) => state.data,
  },

  actions: {
    storeOneTinodeMsg({ id, msg }: { id: string; msg: ChatMessage }): void {
      const entry = this.data.find((cached) => cached.id === id)
      if (entry) entry.value.push(msg)
      else this.data.push({ id, value: [msg] })
    },
    /** Replaces the cached messages of a conversation. Does nothing if the conversation has none. */
    storeAllTinodeMsg({ id, value }: ChatCacheEntry): void {
      const entry = this.data.find((cached) => cached.id === id)
      if (entry) entry.value = value
    },
    saveDraft(topicID: string, draft: ChatDraft): void {
      this.drafts[topicID] = draft
    },
  },
})
