interface ServerReply {
  status: number
  statusText: string
  data: { message?: string } | ''
}

/** A request that failed; its text form is "Error: " and the message, which the catalogue knows. */
export class RequestError extends Error {
  readonly type = 'error'

  constructor(
    message: string,
    readonly prefix: string,
    readonly response?: ServerReply,
  ) {
    super(message)
  }

  /** The server's own words, empty when it gave none. */
  get serverMessage(): string {
    const body = this.response?.data
    return (body && typeof body.message === 'string' && body.message) || ''
  }
}
