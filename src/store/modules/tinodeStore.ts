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

/** Chat messages received since the start, so that a conversation opened again shows them at once. */
export const useTinodeStore = defineStore('tinodeStore', {
  state: () => ({
    data: [] as ChatCacheEntry[],
  }),

  getters: {
    getTinodeStore: (state) => state.data,
  },

  actions: {
    storeOneTinodeMsg({ id, msg }: { id: string; msg: ChatMessage }): void {
      const entry = this.data.find((known) => known.id === id)
      if (entry) entry.value.push(msg)
      else this.data.push({ id, value: [msg] })
    },
    /** Replaces the kept messages of a known conversation. */
    storeAllTinodeMsg({ id, value }: ChatCacheEntry): void {
      const entry = this.data.find((known) => known.id === id)
      if (entry) entry.value = value
    },
  },
})
