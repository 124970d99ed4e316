interface ServerReply {
  status: number
  statusText: string
  data: { message?: string } | ''
}

/** Sent by a gateway that could not reach the service, or gave up waiting for it. */
const GATEWAY_FAILURES = [502, 503, 504]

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

  /** Whether the service itself has not answered: what was sent may have been done all the same. */
  get hasNoServiceResponse(): boolean {
    const { status = 504 } = this.response ?? {}
    return GATEWAY_FAILURES.includes(status) || (status >= 500 && !this.serverMessage)
  }

  /** Whether the user has no right to it, so that it is no use to ask again. */
  get isForbidden(): boolean {
    return this.response?.status === 403 || this.serverMessage === 'access denied'
  }

  /** Whether the service says that there is no such record. */
  get isNotFound(): boolean {
    return /not found|不存在/.test(this.serverMessage)
  }

  /** The server's own words, empty when it gave none. */
  get serverMessage(): string {
    const body = this.response?.data
    return (body && typeof body.message === 'string' && body.message) || ''
  }
}

/** Whether the line is to blame: then it helps to ask again. */
export function hasNoServiceResponse(error: unknown): error is RequestError {
  return error instanceof RequestError && error.hasNoServiceResponse
}

/** Whether a pqe service itself has refused, in words for its users; otherwise the request failed on its way. */
export function isServiceRefusal(error: unknown): boolean {
  return error instanceof RequestError && error.response?.status === 200
}
