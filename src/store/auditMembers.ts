import { ApiEndpoints, type EndpointName } from '@/config/endpoints'
import type { PurchaseDemandState, WarehouseReceiptState } from '@/config/vocabulary/audits'
import { emptyList, mergeRow, setRows } from './lists'
import type { BackReceipt, PurchaseDemand, UseReceipt } from './records/audit'
import { QUIETLY, settleMove } from './requests/moves'
import { ACCEPTED, pqeRequest, type PqeOptions } from './requests/pqeRequest'
import type { SavedOption } from './searchData'
import type { ApiActionPayload, Paged, Value } from './types'

/** The audited records, by the name that they bear in the stores' members. */
interface Audited {
  PurchaseDemand: PurchaseDemand
  WarehouseUseReceipt: UseReceipt
  WarehouseBackReceipt: BackReceipt
}
type Name = keyof Audited

const services: Readonly<Record<Name, readonly [list: EndpointName, details: EndpointName, modify: EndpointName]>> = {
  PurchaseDemand: [
    'PQE_PURCHASE_DEMAND_LIST_URL',
    'PQE_PURCHASE_DEMAND_DETAILS_URL',
    'PQE_PURCHASE_DEMAND_STATE_MODIFY_URL',
  ],
  WarehouseUseReceipt: [
    'PQE_WARAHOURSE_QUEYR_MATERIAL_USE_LIST_URL',
    'PQE_WARAHOURSE_QUEYR_MATERIAL_USE_DETAILS_URL',
    'PQE_WARAHOURSE_QUEYR_MATERIAL_USE_STATE_MODIFY_URL',
  ],
  WarehouseBackReceipt: [
    'PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_LIST_URL',
    'PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_DETAILS_URL',
    'PQE_WARAHOURSE_QUEYR_MATERIAL_BACK_STATE_MODIFY_URL',
  ],
}

export interface AuditSearch {
  keyword: string
  stateList: SavedOption[]
  /** At most one. */
  applicationTime: SavedOption[]
}

/** The searches of each role group. */
export type AuditSearches = Readonly<Record<string, AuditSearch>>

const AUDITING_GROUPS = [
  'senior',
  'scheduler',
  'fleet',
  'pump',
  'pipe',
  'material',
  'lab',
  'equipment',
  'finance',
  'purchase',
]

/** The services use different names for the rows of a page. */
interface Page<T> {
  data?: T[]
  list?: T[]
  total?: number
}

export interface AuditQuery {
  stateList: string[]
  pageNum?: number
  pageSize?: number
  startDate?: number
  endDate?: number
}

export interface AuditDecision {
  sid: string
  state: string | number
  auditRemark?: string
}

interface Stated {
  sid: string
  state: string
}

/** The state that a record takes, by the service's code for the decision. */
const OUTCOMES: Readonly<Record<string, PurchaseDemandState | WarehouseReceiptState>> = {
  pass: 'wmps_pass',
  notPass: 'wmps_not_pass',
  rollback: 'wmps_in_the_application',
  7: 'wuabs_stay_grant',
  8: 'wuabs_audit_failed',
  9: 'wuabs_stay_back',
  10: 'wuabs_audit_failed',
  11: 'wuabs_stay_audit',
  12: 'wuabs_stay_audit',
}

type State<N extends Name> = Record<`${Uncapitalize<N>}s`, Paged<Audited[N]>> &
  Record<`${Uncapitalize<N>}Info`, Audited[N] | null> &
  Record<`${Uncapitalize<N>}SearchData`, AuditSearches>

type Getters<N extends Name> = Record<`getAll${N}s`, (state: State<N>) => Audited[N][]> &
  Record<`get${N}sTotal`, (state: State<N>) => number | null> &
  Record<`get${N}Info`, (state: State<N>) => Audited[N] | undefined> &
  Record<`get${N}SearchData`, (state: State<N>) => AuditSearches>

type Actions<N extends Name> = Record<`set${N}s` | `append${N}s`, (page: Value<Page<Audited[N]>>) => void> &
  Record<`set${N}Info`, (record: Value<Audited[N]>) => void> &
  Record<`set${N}SearchData`, (searches: AuditSearches) => void> &
  Record<`fetch${N}sForRefresh` | `fetch${N}sForAppend`, (payload: ApiActionPayload<AuditQuery>) => Promise<void>> &
  Record<`fetch${N}Info`, (payload: ApiActionPayload<{ sid: string }>) => Promise<Audited[N] | undefined>> &
  Record<`modify${N}State`, (payload: ApiActionPayload<AuditDecision>) => Promise<void>>

/** Store members for one kind of audited record: the list in pages, the record opened last, and the searches. */
export function auditMembers<N extends Name>(name: N) {
  type T = Audited[N]
  type Commits = Record<string, (news: Value<object>) => void>
  const [list, details, modify] = services[name]
  const own = name.charAt(0).toLowerCase() + name.slice(1)
  const rowsIn = (store: object): Paged<T> => Reflect.get(store, `${own}s`)

  const members = {
    state: () => ({ [`${own}s`]: emptyList(), [`${own}Info`]: null, [`${own}SearchData`]: emptySearches() }),

    getters: {
      [`getAll${name}s`]: (state: object) => rowsIn(state).data,
      [`get${name}sTotal`]: (state: object) => rowsIn(state).total,
      [`get${name}Info`]: (state: object) => Reflect.get(state, `${own}Info`) ?? undefined,
      [`get${name}SearchData`]: (state: object) => Reflect.get(state, `${own}SearchData`),
    },

    actions: {
      [`set${name}SearchData`](searches: AuditSearches) {
        Reflect.set(this, `${own}SearchData`, searches)
      },
      [`set${name}s`]({ value }: Value<Page<T>>) {
        setRows(rowsIn(this), { data: rowsOf(value), total: value.total })
      },
      /** The total of the first page stays. */
      [`append${name}s`]({ value }: Value<Page<T>>) {
        rowsIn(this).data.push(...rowsOf(value))
      },
      /** Shows the record in detail, and updates its row in the list. */
      [`set${name}Info`]({ value }: Value<T>) {
        Reflect.set(this, `${own}Info`, value)
        mergeRow(rowsIn(this).data, value, 'sid')
      },
      async [`fetch${name}sForRefresh`](this: Commits, payload: ApiActionPayload) {
        this[`set${name}s`]?.({ value: (await ask(payload, list, { scope: 'user' })) ?? {} })
      },
      async [`fetch${name}sForAppend`](this: Commits, payload: ApiActionPayload) {
        this[`append${name}s`]?.({ value: (await ask(payload, list, { scope: 'user' })) ?? {} })
      },
      async [`fetch${name}Info`](this: Commits, payload: ApiActionPayload) {
        const value = await ask(payload, details)
        if (value) this[`set${name}Info`]?.({ value })
        return value
      },
      /** Shows the decision at once, in detail and in the list. */
      async [`modify${name}State`](this: Commits, payload: ApiActionPayload<AuditDecision>) {
        const { sid, state: code } = payload.data ?? {}
        const to = code === undefined ? undefined : OUTCOMES[code]
        const known: (Stated | undefined)[] = [
          Reflect.get(this as object, `${own}Info`) ?? undefined,
          ...rowsIn(this).data,
        ]
        const seen = known.find((record) => record?.sid === sid)
        const show = (state: string) => {
          if (seen) this[`set${name}Info`]?.({ value: { ...seen, state } })
        }
        const read = async () => {
          const now = await ask<Stated>({ data: { sid } }, details, QUIETLY)
          if (now) this[`set${name}Info`]?.({ value: now })
          return { reply: ACCEPTED, state: now?.state ?? '' }
        }
        const settle = settleMove({ act: `${modify} ${sid} ${code}`, seen: seen?.state, to, read })
        await pqeRequest(payload, { url: ApiEndpoints[modify], prefix: 'purchase:', settle })
        if (to) show(to)
      },
    },
  }
  return members as unknown as { state: () => State<N>; getters: Getters<N>; actions: Actions<N> }
}

function ask<T extends object>(
  payload: ApiActionPayload,
  service: EndpointName,
  options?: Pick<PqeOptions, 'scope' | 'forSession' | 'tip'>,
): Promise<T | undefined> {
  return pqeRequest<T>(payload, { url: ApiEndpoints[service], prefix: 'purchase:', asks: true, ...options })
}

function rowsOf<T>({ data, list }: Page<T>): T[] {
  return data ?? list ?? []
}

function emptySearches(): AuditSearches {
  return Object.fromEntries(
    AUDITING_GROUPS.map((group) => [group, { keyword: '', stateList: [], applicationTime: [] }]),
  )
}
