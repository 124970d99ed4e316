import { ENDPOINT_PATHS } from '@/config/endpointPaths'
import type { EndpointName } from '@/config/endpoints'
import { listRows, recordOf } from '../query'
import { GatewayError, route, text, type EndpointPath, type Route, type SignedInCall } from '../route'
import type { Collection } from '../world/collection'
import type { World } from '../world/world'
import { kinds, type Kind, type RecordOf } from './kinds'
import { requireSameUser, requireRecord, getPlantRecords } from './plantRecords'
import { pageOf, pqeService } from './pqe'

/*
 * Most endpoints need only one row each. A new kind of record needs a collection in `world/world.ts`, its seed, and
 * rows like these in a file of this folder:
 *
 *   list('PRD_TASK_CHANGE_URL', 'alterations'),
 *   list('PRD_TASK_DETAIL_DRIVER_URL/:id', 'waybills', ({ driverID }, { user }) => driverID === user.id),
 *   list('PQE_QUERY_DEVICE_LIST_URL', 'devices'),
 *   detail('PRD_TASK_DETAIL_QUERY_URL', 'waybills'),
 *   transition('AUXILIARY_TASKS_START_URL', 'auxiliaryBills', {
 *     from: ['pas_new'], to: 'pas_executing', isAllowed: ({ driverID }, { user }) => driverID === user.id,
 *     set: (call) => ({ updateTime: now(call) }),
 *   }),
 *   transition('PRD_TASK_PUMPS_URL', 'orders', ({ world, body }, order) => arrangePump(world, order, body), 'POST'),
 *
 * In the endpoint of a list, `/:id` is the id of the user whose rows are requested. `detail` and `transition` add the
 * record's `/:id` themselves. Services of the `pqe` gateway get their own format and read the id from the body.
 * `kinds.ts` holds the searchable fields and the error messages of each kind. Steps that change several records are
 * functions in `world/logic/`.
 */

export type Predicate<T> = (record: T, call: SignedInCall) => boolean

/** Lists the plant's records of a kind. `isVisible` selects those that the caller may see; all if absent. */
export function list<K extends Kind>(
  endpoint: EndpointName | `${EndpointName}/:id`,
  kind: K,
  isVisible?: Predicate<RecordOf<K>>,
): Route {
  const rowsFor = (call: SignedInCall): RecordOf<K>[] => {
    const rows = getPlantRecords(call, recordsOf(call.world, kind))
    return isVisible ? rows.filter((row) => isVisible(row, call)) : rows
  }
  if (isPqeEndpoint(endpoint)) return pqeService(endpoint, (call) => pageOf(rowsFor(call), call.body))
  return route('GET', endpoint, (call) => {
    if (endpoint.endsWith('/:id')) requireSameUser(call)
    const { keywordFields, related, partialField, getFilterValues } = kinds[kind] ?? {}
    const { [partialField ?? '']: part, ...filter } = recordOf(call.query.filter)
    const rows = rowsFor(call).filter((row) => !partialField || text(row[partialField]).includes(text(part)))
    const { key } = recordsOf(call.world, kind)
    return listRows(
      rows,
      { ...call.query, filter },
      { key, keywordFields, getFilterValues, relations: related?.(rows) },
    )
  })
}

/** Returns one record. `show` can add or change fields for the caller. */
export function detail<K extends Kind>(
  endpoint: EndpointName,
  kind: K,
  show: (record: RecordOf<K>, call: SignedInCall) => object = (record) => record,
): Route {
  const handle = (call: SignedInCall): object => show(getRequestedRecord(call, kind), call)
  if (isPqeEndpoint(endpoint)) return pqeService(endpoint, handle)
  return route('GET', `${endpoint}/:id`, (call) => ({ data: handle(call) }))
}

interface Transition<T extends { state?: unknown }> {
  from: readonly T['state'][]
  to: T['state']
  /** Checks whether the caller may perform this step. If absent, every user may. */
  isAllowed?: Predicate<T>
  /** Returns other fields of the record that this step changes. */
  set?: (call: SignedInCall, record: T) => Partial<T>
}

/** Moves a record to its next state, or passes it to a function. */
export function transition<K extends Kind>(
  endpoint: EndpointPath,
  kind: K,
  step: Transition<RecordOf<K>> | ((call: SignedInCall, record: RecordOf<K>) => void),
  method: 'PUT' | 'POST' = 'PUT',
): Route {
  const run = (call: SignedInCall): RecordOf<K> => {
    const record = getRequestedRecord(call, kind)
    if (typeof step === 'function') step(call, record)
    else applyTransition(step, call, record, kinds[kind]?.wrongState)
    return record
  }
  if (isPqeEndpoint(endpoint)) return pqeService(endpoint, (call) => void run(call))
  return route(method, `${endpoint}/:id`, (call) => ({ data: run(call) }))
}

export function now({ world }: SignedInCall): string {
  return world.clock.text()
}

function applyTransition<T extends { state?: unknown }>(
  { from, to, isAllowed, set }: Transition<T>,
  call: SignedInCall,
  record: T,
  refusal = 'state error',
): void {
  if (isAllowed && !isAllowed(record, call)) throw new GatewayError('access denied')
  if (!from.includes(record.state)) throw new GatewayError(refusal)
  Object.assign(record, set?.(call, record), { state: to })
}

/** Returns the record whose id is in the URL, or in the body for a `pqe` service. */
function getRequestedRecord<K extends Kind>(call: SignedInCall, kind: K): RecordOf<K> {
  const records = recordsOf(call.world, kind)
  const id = call.params.id ?? text(call.body[records.key] ?? call.body.sid)
  return requireRecord(call, records, { id, refusal: kinds[kind]?.missing })
}

function recordsOf<K extends Kind>(world: World, kind: K): Collection<RecordOf<K>> {
  return world[kind] as unknown as Collection<RecordOf<K>>
}

function isPqeEndpoint(endpoint: string): endpoint is EndpointName {
  return endpoint in ENDPOINT_PATHS.pqe
}
