import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { encodePathSegment } from '@/util/values'
import { request, requestRaw } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

/** The evaluation form that a customer fills in for an order. */
interface CommentTemplate {
  items: object[]
}

/** Customers' evaluations of orders. If loading fails, no error message is shown. */
export const useCommentStore = defineStore('comment', {
  state: () => ({
    commentTemplateInfo: null as CommentTemplate | null,
    commentInfo: null as object | null,
  }),

  getters: {
    getCommentTemplateInfo: (state) => state.commentTemplateInfo ?? undefined,
    getCommentInfo: (state) => state.commentInfo ?? undefined,
  },

  actions: {
    setCommentTemplateInfo({ value }: Value<ApiEnvelope<CommentTemplate>>): void {
      this.commentTemplateInfo = value.data
    },
    async fetchCommentTemplateInfo(payload: ApiActionPayload<{ evaluationType: string }>): Promise<void> {
      const reply = await request<CommentTemplate>(payload, {
        url: ApiEndpoints.EVALUATION_TEMPLATE,
        prefix: 'comment:',
        expects: 'record',
        tip: false,
      })
      this.setCommentTemplateInfo({ value: reply })
    },

    setCommentInfo({ value }: Value<ApiEnvelope<object>>): void {
      this.commentInfo = value.data
    },
    async fetchCommentInfo(payload: ApiActionPayload): Promise<void> {
      const reply = await request<object>(payload, {
        url: `${ApiEndpoints.EVALUATION_BILLS}/${encodePathSegment(payload.id)}`,
        prefix: 'comment:',
        expects: 'record',
        tip: false,
      })
      this.setCommentInfo({ value: reply })
    },
    async saveCommentInfo(payload: ApiActionPayload): Promise<void> {
      await requestRaw(payload, {
        url: `${ApiEndpoints.EVALUATION_BILLS}/${encodePathSegment(payload.id)}`,
        method: 'post',
        prefix: 'comment:',
      })
    },
  },
})
