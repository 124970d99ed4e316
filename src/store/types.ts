/** The first argument of most actions that send a request. */
export interface ApiActionPayload<D extends object = object> {
  /** Path identifier of the record or user. */
  id?: string | number
  /** The query of a GET request, or the body of any other request. */
  data?: D
  authorization?: Record<string, string>
  /** The object whose `setSnackBar` shows a failure; the app store if absent. */
  vm?: unknown
  /** Lets the caller cancel the request. It then rejects with `Cancelled`, and no error is shown. */
  signal?: AbortSignal
}

/** A response of the main gateways. */
export interface ApiEnvelope<T> {
  data: T
  /** The number of all matching rows, not only of those in this response. */
  total?: number
  /** The sums of the `gather` fields over all matching rows. */
  gatherResult?: Record<string, number>
}

export interface ListQuery {
  sort?: string
  skip?: number
  /** The maximum number of rows; -1 for all. */
  limit?: number
  keyword?: string
  /** The names of the fields to sum up, as JSON. */
  gather?: string
  /** The fields to return, each marked with 1. */
  select?: Record<string, 1>
  filter?: Record<string, unknown>
}

/** The argument of an action that loads a list. */
export type ListPayload = ApiActionPayload<ListQuery>

/** A paged list in a module. The total is null while it is unknown. */
export interface Paged<T> {
  data: T[]
  total: number | null
}

/** The usual argument of actions that only set a value in the store. */
export interface Value<T> {
  value: T
}
