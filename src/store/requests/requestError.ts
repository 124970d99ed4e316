interface ServerReply {
  status: number
  statusText: string
  data: { message?: string } | ''
}

/** Sent by a gateway that could not reach the service, or got no response from it in time. */
const GATEWAY_FAILURES = [502, 503, 504]

/** A failed request. The message catalogue has entries for its string form, which is "Error: " and the message. */
export class RequestError extends Error {
  readonly type = 'error'

  constructor(
    message: string,
    readonly prefix: string,
    readonly response?: ServerReply,
  ) {
    super(message)
  }

  /** Whether the service itself has not responded. It may have applied the request nevertheless. */
  get hasNoServiceResponse(): boolean {
    const { status = 504 } = this.response ?? {}
    return GATEWAY_FAILURES.includes(status) || (status >= 500 && !this.serverMessage)
  }

  /** Whether the user lacks the right, so that a retry cannot help. */
  get isForbidden(): boolean {
    return this.response?.status === 403 || this.serverMessage === 'access denied'
  }

  /** Whether the service reports that the record does not exist. */
  get isNotFound(): boolean {
    return /not found|不存在/.test(this.serverMessage)
  }

  /** The server's message; empty if there is none. */
  get serverMessage(): string {
    const body = this.response?.data
    return (body && typeof body.message === 'string' && body.message) || ''
  }
}

/** Whether the request failed without a response from the service, so that a retry may help. */
export function hasNoServiceResponse(error: unknown): error is RequestError {
  return error instanceof RequestError && error.hasNoServiceResponse
}

/** Whether a pqe service has refused the request with a message for the user. Other errors are connection errors. */
export function isServiceRefusal(error: unknown): boolean {
  return error instanceof RequestError && error.response?.status === 200
}
