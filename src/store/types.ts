/** The only argument of every action that sends a request. */
export interface ApiActionPayload<D extends object = object> {
  /** Path identifier of the record or user. */
  id?: string | number
  /** Query of a GET, JSON body of the others. */
  data?: D
  authorization?: Record<string, string>
  /** The component that shows a failure; the root if absent. */
  vm?: unknown
  /** Lets the caller cancel the request, which then changes nothing and stays silent. */
  signal?: AbortSignal
}

/** A main gateway's reply. */
export interface ApiEnvelope<T> {
  data: T
  /** All matching rows of a list query, not the rows of this reply. */
  total?: number
  /** Sums of the gathered fields over all matching rows. */
  gatherResult?: Record<string, number>
}

export interface ListQuery {
  sort?: string
  skip?: number
  limit?: number
  keyword?: string
  /** JSON text of the field names to sum up. */
  gather?: string
  /** The fields wanted, each marked with 1. */
  select?: Record<string, 1>
  filter?: Record<string, unknown>
}

/** The argument of an action that asks for a list. */
export type ListPayload = ApiActionPayload<ListQuery>

/** A paged list as a module keeps it; the total is unknown until the first page arrived. */
export interface Paged<T> {
  data: T[]
  total: number | null
}

/** The argument of mutations, by convention. */
export interface Value<T> {
  value: T
}
