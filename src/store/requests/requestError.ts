interface ServerReply {
  status: number
  statusText: string
  data: { message?: string } | ''
}

/** Status codes of a gateway that could not reach the service, or got no response from it in time. */
const GATEWAY_FAILURES = [502, 503, 504]

/**
 * A failed request. For connection errors, `String(error)` is the key in `MessageCatalogue`, such as
 * "Error: Network Error".
 */
export class RequestError extends Error {
  readonly type = 'error'

  constructor(
    message: string,
    /** Precedes the server's message in the keys of `MessageCatalogue`, such as "order:". */
    readonly prefix: string,
    readonly response?: ServerReply,
  ) {
    super(message)
  }

  /**
   * Whether there is no valid response from the service: the connection was lost, the request timed out, a gateway got
   * no response, the server failed without a message, or the response lacks the expected data. The service may have
   * applied the request nevertheless.
   */
  get hasNoServiceResponse(): boolean {
    if (!this.response) return true
    const { status } = this.response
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

/** Rejects an action because the record has left the state that the user saw. Callers need not tell the user. */
export class ConflictError extends RequestError {}

/** Whether an error is a `RequestError` without a response from the service, so that a retry may help. */
export function hasNoServiceResponse(error: unknown): error is RequestError {
  return error instanceof RequestError && error.hasNoServiceResponse
}

/** Whether a pqe service has refused the request. It does so with status 200 and a message that is meant for users. */
export function isPqeRefusal(error: unknown): boolean {
  return error instanceof RequestError && error.response?.status === 200
}

/** Lets the caller continue after any failed request, but not if the response no longer matters (`Abandoned`). */
export function ignoreFailure(error: unknown): undefined {
  if (!(error instanceof RequestError)) throw error
}

/** Lets the caller continue after a `ConflictError`: `action.catch(ignoreConflict)` then resolves to undefined. */
export function ignoreConflict(error: unknown): undefined {
  if (!(error instanceof ConflictError)) throw error
}
