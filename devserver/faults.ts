import { withNulls } from './nulls'

/** What a test wants to go wrong at an address. */
export interface Fault {
  /** Beginning of a path, gateway included, such as "/user/api/v1/auth/token". */
  path: string
  /** Any method when absent. */
  method?: string
  /** Milliseconds that the request is held before anything else happens. */
  delay?: number
  /** The request is held until the fault is mended. */
  held?: boolean
  /** Status of the failure; without one, a message or a loss the request is answered as usual. */
  status?: number
  message?: string
  /** What the reply holds beside the message: figures that the local server itself never gives. */
  data?: unknown
  /** The connection breaks without a reply. */
  lost?: boolean
  /** What was asked for is done all the same: only the answer fails. */
  done?: boolean
  /** The reply holds null for every value that its records may lack. */
  nulls?: boolean
  /** How many requests it meets; all of them when absent. */
  times?: number
  /** Whether there was such a request yet. */
  met?: boolean
}

/** Marks a reply that must never arrive: whoever carries replies breaks the connection instead. */
export const LOST_CONNECTION = 'x-lost-connection'

/** Applies the newest fault that stands for an address; gives the reply when the request ends here. */
export async function meetFault(
  faults: Fault[],
  method: string,
  path: string,
  act: () => Promise<Response>,
): Promise<Response | undefined> {
  const fault = [...faults]
    .reverse()
    .find((one) => path.startsWith(one.path) && (!one.method || one.method.toUpperCase() === method) && one.times !== 0)
  if (!fault) return
  fault.met = true
  if (fault.times) fault.times -= 1
  if (fault.delay) await pause(fault.delay)
  while (fault.held && faults.includes(fault)) await pause(20)
  if (fault.nulls) return nullsIn(await act())
  if (fault.done) await act()
  if (fault.lost) return new Response(null, { headers: { [LOST_CONNECTION]: 'yes' } })
  if (fault.status || fault.message !== undefined) {
    return Response.json({ message: fault.message ?? '', data: fault.data }, { status: fault.status ?? 400 })
  }
}

function pause(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds))
}

async function nullsIn(reply: Response): Promise<Response> {
  const isRecords = reply.ok && reply.headers.get('Content-Type')?.includes('json')
  return isRecords ? Response.json(withNulls(await reply.json())) : reply
}
