import { defineStore } from 'pinia'
import { ApiEndpoints } from '@/config/endpoints'
import { JudgeFileType, singleFlight, encodePathSegment } from '@/util/values'
import { request, requestRaw } from '../requests/request'
import { hasNoServiceResponse, RequestError } from '../requests/requestError'
import { showTips } from '../requests/tips'
import type { ApiActionPayload, Value } from '../types'
import type { StoredFile, Attachment, UploadReply } from '../records/file'

interface UploadPayload extends Pick<ApiActionPayload, 'authorization' | 'vm' | 'signal'> {
  /** The file-service token. */
  token: string | undefined
  /** Contains the files, each under the field name "file[]". */
  formdata: FormData
}

/** Uploads to the file service, and the token for it. */
export const useFileStore = defineStore('file', {
  state: () => ({
    fstoken: {} as { token?: string },
  }),

  getters: {
    getFstoken: (state) => state.fstoken.token,
  },

  actions: {
    async fetchFsToken(payload: ApiActionPayload = {}): Promise<void> {
      const reply = await requestRaw<{ token: string }>(payload, {
        url: ApiEndpoints.FS_TOKEN_URL,
        method: 'post',
        prefix: 'file:',
        data: null,
        readOnly: true,
        forSession: true,
      })
      this.updateFsToken({ value: reply })
    },
    updateFsToken({ value }: Value<{ token: string }>): void {
      this.fstoken = value
    },
    /** Returns the token. Fetches a new one if there is none, or if the service has rejected the current one. */
    async requireFsToken(rejectedToken?: string): Promise<string | undefined> {
      if (!this.getFstoken || this.getFstoken === rejectedToken) await renewToken()
      return this.getFstoken
    },

    /** Uploads photos, videos and other attachments. */
    putFs(payload: UploadPayload): Promise<UploadReply> {
      return upload(payload, ApiEndpoints.FS_UPLOAD_ATTACHMENTS_URL)
    },
    /** Uploads photos of weighbridge receipts. */
    putFsReceipt(payload: UploadPayload): Promise<UploadReply> {
      return upload(payload, ApiEndpoints.FS_UPLOAD_RECEIPT_URL)
    },
    putFsSign(payload: UploadPayload): Promise<UploadReply> {
      return upload(payload, ApiEndpoints.FS_UPLOAD_SIGN_URL)
    },
  },
})

const renewToken = singleFlight(() => useFileStore().fetchFsToken())

/** Returns the URL of a stored file or of its 128-pixel thumbnail. URLs of other servers never contain the token. */
export function getFileUrl(uri: string, token: string | undefined, size?: 'thumbnail'): string {
  const service = ApiEndpoints.FS_BASE_URL
  const path = uri.startsWith(`${service}/`) ? uri.slice(service.length) : uri
  if (/^\w+:/.test(path)) return path
  return `${service}${path}?token=${encodePathSegment(token)}${size ? '&thumb=128x128' : ''}`
}

/** Converts an upload's response to the attachments of a record. Returns an empty list if nothing was uploaded. */
export function toAttachments(reply: UploadReply | undefined): Attachment[] {
  return (reply?.data.data ?? []).map(({ filename, uri }) => ({ name: filename, type: JudgeFileType(filename), uri }))
}

/**
 * Uploads files. Retries once if there is no response, and also if the token has expired. The service may have stored the
 * files of the first attempt nevertheless, but no record refers to them.
 */
async function upload(payload: UploadPayload, url: string): Promise<UploadReply> {
  const files = useFileStore()
  const token = payload.token ?? (await files.requireFsToken())
  const send = (fsToken: string | undefined) =>
    request<StoredFile[]>(payload, {
      url: url + encodePathSegment(fsToken),
      method: 'post',
      prefix: 'file:',
      data: payload.formdata,
      expects: 'rows',
      authorized: false,
      affectsRecords: false,
      tip: false,
    })
  const sendWithRetry = (fsToken: string | undefined) =>
    send(fsToken).catch((error: unknown) => {
      if (hasNoServiceResponse(error)) return send(fsToken)
      throw error
    })
  try {
    const data = await sendWithRetry(token).catch(async (error: unknown) => {
      if (isTokenRejected(error)) return sendWithRetry(await files.requireFsToken(token))
      throw error
    })
    return { data }
  } catch (error) {
    if (error instanceof RequestError) showTips(payload.vm, error)
    throw error
  }
}

function isTokenRejected(error: unknown): boolean {
  if (!(error instanceof RequestError)) return false
  return error.response?.status === 401 || error.serverMessage.includes('token')
}
