import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { request } from '../requests/request'
import { storeResponse } from '../requests/storeResponse'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'
import type { UserRecord } from '../records/user'

/** Users looked up by their ids, such as the salesmen of a project. */
export const useUserStore = defineStore('user', {
  state: () => ({
    userInfoList: null as ApiEnvelope<UserRecord[]> | null,
  }),

  getters: {
    getUserInfoList: (state) => state.userInfoList?.data,
  },

  actions: {
    setUserInfoList({ value }: Value<ApiEnvelope<UserRecord[]>>): void {
      this.userInfoList = value
    },
    fetchUserInfoByOIDs(payload: ApiActionPayload<{ id: string[] }>): Promise<ApiEnvelope<UserRecord[]>> {
      const responsePromise = request<UserRecord[]>(payload, {
        url: ApiEndpoints.USERS_LIST_URL,
        prefix: 'user:',
        expects: 'rows',
      })
      return storeResponse(responsePromise, this.setUserInfoList)
    },
  },
})
