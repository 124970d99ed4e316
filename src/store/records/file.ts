import type { ApiEnvelope } from '../types'

/** A file as the file service stored it; the address is relative to the service. */
export interface StoredFile {
  filename: string
  uri: string
}

/** A stored file in the form in which records hold it. */
export interface Attachment {
  name: string
  type: string
  uri: string
}

export interface UploadReply {
  data: ApiEnvelope<StoredFile[]>
}
