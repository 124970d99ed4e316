import { ENDPOINT_PATHS } from '@/config/endpointPaths'
import type { EndpointName } from '@/config/endpoints'
import { listRows, recordOf } from '../query'
import { Refusal, route, text, type Address, type Route, type SignedInCall } from '../route'
import type { Collection } from '../world/collection'
import type { World } from '../world/world'
import { kinds, type Kind, type RecordOf } from './kinds'
import { checkOwn, found, ofPlant } from './plantRecords'
import { pageOf, pqeService } from './pqe'

/*
 * Most endpoints are one row of a table each. A new kind of record needs its collection in `world/world.ts`, its seed,
 * and rows like these in a file of this folder:
 *
 *   list('PRD_TASK_CHANGE_URL', 'alterations'),
 *   list('PRD_TASK_DETAIL_DRIVER_URL/:id', 'waybills', ({ driverID }, { user }) => driverID === user.id),
 *   list('PQE_QUERY_DEVICE_LIST_URL', 'devices'),
 *   detail('PRD_TASK_DETAIL_QUERY_URL', 'waybills'),
 *   move('AUXILIARY_TASKS_START_URL', 'auxiliaryBills', {
 *     from: ['pas_new'], to: 'pas_executing', by: ({ driverID }, { user }) => driverID === user.id,
 *     set: (call) => ({ updateTime: now(call) }),
 *   }),
 *   move('PRD_TASK_ACTION_URL/open', 'orders', ({ world, body }, order) => open(world, order, body), 'POST'),
 *
 * In a list's address, `/:id` is the person whose rows are asked for; `detail` and `move` add the record's `/:id`
 * themselves. Services of the `pqe` gateway get their own envelope and read the id from the body. `kinds.ts` holds the
 * searchable fields and the refusals of each kind. Steps that touch several records are functions in `world/moves/`.
 */

export type Test<T> = (record: T, call: SignedInCall) => boolean

/** Lists the plant's records of a kind; `which` leaves only those that concern the caller. */
export function list<K extends Kind>(
  address: EndpointName | `${EndpointName}/:id`,
  kind: K,
  which?: Test<RecordOf<K>>,
): Route {
  const rowsFor = (call: SignedInCall): RecordOf<K>[] => {
    const rows = ofPlant(call, recordsOf(call.world, kind))
    return which ? rows.filter((row) => which(row, call)) : rows
  }
  if (isService(address)) return pqeService(address, (call) => pageOf(rowsFor(call), call.body))
  return route('GET', address, (call) => {
    if (address.endsWith('/:id')) checkOwn(call)
    const { keyword: keywordFields, related, partly, compared } = kinds[kind] ?? {}
    const { [partly ?? '']: part, ...filter } = recordOf(call.query.filter)
    const rows = rowsFor(call).filter((row) => !partly || text(row[partly]).includes(text(part)))
    const { key } = recordsOf(call.world, kind)
    return listRows(rows, { ...call.query, filter }, { key, keywordFields, compared, relations: related?.(rows) })
  })
}

/** Answers with one record; `show` adds or changes what the caller sees of it. */
export function detail<K extends Kind>(
  address: EndpointName,
  kind: K,
  show: (record: RecordOf<K>, call: SignedInCall) => object = (record) => record,
): Route {
  const answer = (call: SignedInCall): object => show(named(call, kind), call)
  if (isService(address)) return pqeService(address, answer)
  return route('GET', `${address}/:id`, (call) => ({ data: answer(call) }))
}

interface Step<T extends { state?: unknown }> {
  from: readonly T['state'][]
  to: T['state']
  /** Checks whether the caller may take this step; everybody may when absent. */
  by?: Test<T>
  set?: (call: SignedInCall, record: T) => Partial<T>
}

/** Takes a record from one state to the next, or passes it to a function. */
export function move<K extends Kind>(
  address: Address,
  kind: K,
  step: Step<RecordOf<K>> | ((call: SignedInCall, record: RecordOf<K>) => void),
  method: 'PUT' | 'POST' = 'PUT',
): Route {
  const act = (call: SignedInCall): RecordOf<K> => {
    const record = named(call, kind)
    if (typeof step === 'function') step(call, record)
    else take(step, call, record, kinds[kind]?.wrongState)
    return record
  }
  if (isService(address)) return pqeService(address, (call) => void act(call))
  return route(method, `${address}/:id`, (call) => ({ data: act(call) }))
}

export function now({ world }: SignedInCall): string {
  return world.clock.text()
}

function take<T extends { state?: unknown }>(
  { from, to, by, set }: Step<T>,
  call: SignedInCall,
  record: T,
  refusal = 'state error',
): void {
  if (by && !by(record, call)) throw new Refusal('access denied')
  if (!from.includes(record.state)) throw new Refusal(refusal)
  Object.assign(record, set?.(call, record), { state: to })
}

/** The record whose id is in the address, or in the body of a `pqe` service. */
function named<K extends Kind>(call: SignedInCall, kind: K): RecordOf<K> {
  const records = recordsOf(call.world, kind)
  const id = call.params.id ?? text(call.body[records.key] ?? call.body.sid)
  return found(call, records, { id, refusal: kinds[kind]?.missing })
}

function recordsOf<K extends Kind>(world: World, kind: K): Collection<RecordOf<K>> {
  return world[kind] as unknown as Collection<RecordOf<K>>
}

function isService(address: string): address is EndpointName {
  return address in ENDPOINT_PATHS.pqe
}
