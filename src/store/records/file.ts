import type { ApiEnvelope } from '../types'

/** A file on the file service. `uri` is relative to the service. */
export interface StoredFile {
  filename: string
  uri: string
}

/** A stored file, in the format that records use. */
export interface Attachment {
  name: string
  type: string
  uri: string
}

export interface UploadReply {
  data: ApiEnvelope<StoredFile[]>
}
