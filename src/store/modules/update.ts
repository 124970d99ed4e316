import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { request, requestRaw } from '../requests/request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

/** A published version of the app. */
interface AppRelease {
  appVer?: string
  /** The first one is the package to install; `digest` is its SHA-256 digest, if the publisher gave one. */
  attachments?: { uri: string; digest?: string }[]
}

type ReleaseReply = Partial<ApiEnvelope<AppRelease>>

/** The latest release, and the progress of its download. */
export const useUpdateStore = defineStore('update', {
  state: () => ({
    /** The version that users see. It ends with the build number of the screens. */
    appDispVersion: '',
    /** True while the app offers a newer version to the user. */
    isUpdateVersion: false,
    /** A percentage; 0 while nothing is being downloaded. */
    updateProgressPre: 0,
    release: {} as ReleaseReply,
  }),

  getters: {
    getAppDispVersion: (state) => state.appDispVersion,
    getIsUpdateVersion: (state) => state.isUpdateVersion,
    getUpdateProgressPre: (state) => state.updateProgressPre,
    getAppServerVersion: (state) => state.release.data?.appVer,
    /** Null while there is no package to download. */
    getAppDownloadUrl(state): string | null {
      const uri = state.release.data?.attachments?.[0]?.uri
      if (!uri) return null
      return /^https?:\/\//i.test(uri) ? uri : ApiEndpoints.FS_BASE_URL + uri
    },
  },

  actions: {
    setAppDispVersion({ value }: Value<string>): void {
      this.appDispVersion = value
    },
    setIsUpdateVersion({ value }: Value<boolean>): void {
      this.isUpdateVersion = value
    },
    setUpdateProgressPre({ value }: Value<number>): void {
      this.updateProgressPre = value
    },

    /** Loads the latest release, as `checkIOSAppVersion` does. Neither compares it with the installed version. */
    async checkAndroidAppVersion(payload: ApiActionPayload = {}): Promise<void> {
      this.checkAppVersionSucc({ value: await requestRelease(payload, ApiEndpoints.CHECK_VER_URL) })
    },
    async checkIOSAppVersion(payload: ApiActionPayload = {}): Promise<void> {
      this.checkAppVersionSucc({ value: await requestRelease(payload, ApiEndpoints.CHECK_IOSVER_URL) })
    },
    checkAppVersionSucc({ value }: Value<ReleaseReply>): void {
      this.release = value
    },

    async downloadFile(payload: ApiActionPayload & { url: string }): Promise<void> {
      await requestRaw(payload, { url: payload.url, prefix: 'update:', authorized: false })
    },
  },
})

function requestRelease(payload: ApiActionPayload, url: string): Promise<ReleaseReply> {
  return request<AppRelease>(payload, { url, prefix: 'update:', forSession: true })
}
