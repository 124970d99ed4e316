import type { PurchaseDemandState, WarehouseReceiptState } from '@/config/vocabulary/audits'
import { DebugLog } from '@/util/debugLog'
import { SILENT_READ, findTransitionOutcome } from '../requests/findOutcome'
import { pqeRequest, type PqeOptions } from '../requests/pqeRequest'
import type { SavedOption } from '../searchData'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

export interface AuditSearch {
  keyword: string
  stateList: SavedOption[]
  /** At most one option. */
  applicationTime: SavedOption[]
}

/** The searches of each role group. */
export type AuditSearches = Readonly<Record<string, AuditSearch>>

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

export type ReadOptions = Pick<PqeOptions, 'forSession' | 'tip'>

/** The role groups that have the approvals on their home screen (`audits` in `roleGroups.ts`). */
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

/**
 * The state after each decision, by the decision's code in `auditKinds.ts`. A purchase that is sent back is missing,
 * because the service chooses its next state.
 */
const STATES_AFTER_DECISION: Readonly<Record<string, PurchaseDemandState | WarehouseReceiptState>> = {
  pass: 'wmps_pass',
  notPass: 'wmps_not_pass',
  7: 'wuabs_stay_grant',
  8: 'wuabs_audit_failed',
  9: 'wuabs_stay_back',
  10: 'wuabs_audit_failed',
  11: 'wuabs_stay_audit',
  12: 'wuabs_stay_audit',
}

export function emptyAuditSearches(): AuditSearches {
  return Object.fromEntries(
    AUDITING_GROUPS.map((group) => [group, { keyword: '', stateList: [], applicationTime: [] }]),
  )
}

/** Loads a page of applications. The services use different names for its rows. */
export async function requestApplications<T>(
  payload: ApiActionPayload<AuditQuery>,
  url: string,
): Promise<ApiEnvelope<T[]>> {
  const page = await pqeRequest<{ data?: T[]; list?: T[]; total?: number }>(payload, {
    url,
    prefix: 'purchase:',
    scope: 'user',
    readOnly: true,
  })
  return { data: page?.data ?? page?.list ?? [], total: page?.total }
}

export function requestApplication<T>(
  payload: ApiActionPayload<{ sid: string }>,
  url: string,
  options?: ReadOptions,
): Promise<T | undefined> {
  return pqeRequest<T>(payload, { url, prefix: 'purchase:', readOnly: true, ...options })
}

interface AuditTarget<T> {
  /** The URL that receives the decision, and the URL of the record itself. */
  url: string
  detailsUrl: string
  getShownRecords: () => readonly (T | null)[]
  show: (record: Value<T>) => void
}

/** Sends an auditor's decision and updates the displayed record, which the response does not contain. */
export async function sendAuditDecision<T extends { sid: string; state: string }>(
  payload: ApiActionPayload<AuditDecision>,
  { url, detailsUrl, getShownRecords, show }: AuditTarget<T>,
): Promise<void> {
  const { sid, state: code = '', auditRemark } = payload.data ?? {}
  const to = STATES_AFTER_DECISION[code]
  const findDisplayed = () => getShownRecords().filter((record) => record?.sid === sid)
  const stateOf = (record: T) => record.state
  const read = () => requestApplication<T>({ data: { sid: sid ?? '' } }, detailsUrl, SILENT_READ)
  const findOutcome = findTransitionOutcome({
    seen: findDisplayed()[0]?.state,
    to,
    sent: { auditRemark },
    read,
    stateOf,
    show: (value) => show({ value }),
  })
  await pqeRequest<unknown>(payload, { url, prefix: 'purchase:', findOutcome })
  for (const record of findDisplayed()) if (record && to) record.state = to
  // Load the rest of the record in the background, because that can take long on a poor connection.
  read().then((value) => value && show({ value }), DebugLog.log)
}
