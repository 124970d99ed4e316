import { defineStore } from 'pinia'
import type { ChatMessage } from '../records/chat'

/**
 * The messages of one conversation. Its id is the group's topic name, or the peer's chat user id
 * followed by the user's own.
 */
interface ChatCacheEntry {
  id: string
  value: ChatMessage[]
}

/** Caches the chat messages received since the start, so that a reopened conversation shows them immediately. */
export const useTinodeStore = defineStore('tinodeStore', {
  state: () => ({
    data: [] as ChatCacheEntry[],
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
  },
})
