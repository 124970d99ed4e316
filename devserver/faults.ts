/** A failure that a test arranges for an address. */
export interface Fault {
  /** Beginning of a path, gateway included, such as "/user/api/v1/auth/token". */
  path: string
  /** HTTP method; any when absent. */
  method?: string
  /** Meets only requests that change something, whatever their method. */
  writesOnly?: boolean
  /** Milliseconds that the request waits before anything else happens. */
  delay?: number
  /** Whether the request waits until the test removes the fault. */
  held?: boolean
  /** Status of a failed reply. Without status, message or loss the request is answered as usual. */
  status?: number
  message?: string
  /** Data of the failed reply, for figures that the local server itself never gives. */
  data?: unknown
  /** Whether the connection breaks before the reply has arrived. */
  lost?: boolean
  /** Whether the server carries out the request all the same, so that only the answer fails. */
  done?: boolean
  /** How many more requests it affects; all when absent. */
  times?: number
  /** Whether the fault has met a request. */
  met?: boolean
}

/** Marks a reply that must never arrive whole: the server breaks the connection while it sends it. */
export const DROP_CONNECTION_HEADER = 'x-lost-connection'

/** Applies the newest fault for this address. Returns the reply if the fault ends the request. */
export async function applyFault(
  faults: Fault[],
  method: string,
  path: string,
  act: () => Promise<Response>,
): Promise<Response | undefined> {
  const matchesMethod = (one: Fault) =>
    one.method ? one.method.toUpperCase() === method : !(one.writesOnly && method === 'GET')
  const fault = [...faults].reverse().find((one) => path.startsWith(one.path) && matchesMethod(one) && one.times !== 0)
  if (!fault) return
  fault.met = true
  if (fault.times) fault.times -= 1
  if (fault.delay) await pause(fault.delay)
  while (fault.held && faults.includes(fault)) await pause(20)
  if (fault.done) await act()
  if (fault.lost) return new Response(null, { headers: { [DROP_CONNECTION_HEADER]: 'yes' } })
  if (fault.status || fault.message !== undefined) {
    return Response.json({ message: fault.message ?? '', data: fault.data }, { status: fault.status ?? 400 })
  }
}

function pause(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds))
}
