/** A failure, a delay or a different response that a test sets up for a path. */
export interface Fault {
  /** Beginning of a path, gateway included, such as "/user/api/v1/auth/token". */
  path: string
  /** HTTP method; any when absent. */
  method?: string
  /** Affects all methods except GET. Ignored if `method` is set. */
  writesOnly?: boolean
  /** Milliseconds that the request waits before anything else happens. */
  delay?: number
  /** Whether the request waits until the test removes the fault. */
  blocked?: boolean
  /** Status of the test's own response. Without `status`, `message` or `lost`, the request is handled as usual. */
  status?: number
  message?: string
  /** Data of the test's own response, for values that the local server never returns itself. */
  data?: unknown
  /** Whether the connection breaks before the response has arrived. */
  lost?: boolean
  /** Whether the server still carries out the request, so that only the response fails. */
  processed?: boolean
  /** How many more requests it affects; all when absent. */
  times?: number
  /** Whether the fault has affected a request. */
  triggered?: boolean
}

/** Marks a response that must fail as if the connection were lost. */
export const DROP_CONNECTION_HEADER = 'x-lost-connection'

/** Applies the newest fault for this path. Returns undefined if the request still has to be handled. */
export async function applyFault(
  faults: Fault[],
  method: string,
  path: string,
  handleRequest: () => Promise<Response>,
): Promise<Response | undefined> {
  const matchesMethod = (one: Fault) =>
    one.method ? one.method.toUpperCase() === method : !(one.writesOnly && method === 'GET')
  const fault = [...faults].reverse().find((one) => path.startsWith(one.path) && matchesMethod(one) && one.times !== 0)
  if (!fault) return
  fault.triggered = true
  if (fault.times) fault.times -= 1
  if (fault.delay) await sleep(fault.delay)
  while (fault.blocked && faults.includes(fault)) await sleep(20)
  const response = fault.processed ? await handleRequest() : undefined
  if (fault.lost) return new Response(null, { headers: { [DROP_CONNECTION_HEADER]: 'yes' } })
  if (fault.status || fault.message !== undefined) {
    return Response.json({ message: fault.message ?? '', data: fault.data }, { status: fault.status ?? 400 })
  }
  return response
}

function sleep(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds))
}
