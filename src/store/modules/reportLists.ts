import { LocalStore } from '@/util/localStore'

/** The reports that the user has sent about one record within the current time window. */
export interface PendingReport {
  /** Unix seconds of the first report in the window, or 0 if there is none. */
  time: number
  /** Text by which a repetition of the last report is recognized, usually its body. */
  content: string
  count: number
  taskID?: string
  taskDetailID?: string
  auxiliaryID?: string
  pumpTaskID?: string
  pipeTaskID?: string
  carID?: string
}

type ReportKey = Exclude<keyof PendingReport, 'time' | 'content' | 'count'>

interface ReportList {
  /** The id field that identifies an entry. */
  key: ReportKey
  /** The other id fields of an entry. */
  others: readonly ReportKey[]
  /** Message types that belong to the list. After withdrawing such a message, the user may send it again. */
  types: readonly string[]
  /** Whether withdrawing a report lowers the record's count by one, or removes the whole entry. */
  removes: 'one' | 'all'
}

export const REPORT_LISTS = {
  lastReportForOrder: {
    key: 'taskID',
    others: ['taskDetailID'],
    types: [
      'report_apply_cancel',
      'report_apply_pause',
      'report_apply_increasespeed',
      'report_apply_decreasespeed',
      'report_apply_constructionunit_common',
      'report_apply_salesman_common',
    ],
    removes: 'one',
  },
  lastReportForWaybill: {
    key: 'taskDetailID',
    others: ['taskID'],
    types: [
      'report_apply_prd_task_detail_transfermaterial',
      'report_apply_prd_task_detail_transferdestination',
      'report_apply_prd_task_detail_backtreat',
      'report_apply_prd_task_detail_constructionunittreat',
      'report_apply_prd_task_detail_common',
    ],
    removes: 'one',
  },
  lastReportForAuxiliarybill: {
    key: 'auxiliaryID',
    others: ['taskID'],
    types: ['report_apply_driverauxiliarybill_cancel', 'report_apply_driverauxiliarybill_common'],
    removes: 'one',
  },
  lastReportForPumpTask: {
    key: 'pumpTaskID',
    others: ['taskID'],
    types: [
      'report_apply_pumptask_cancel',
      'report_apply_pumptask_pause',
      'report_apply_pumptask_resume',
      'report_apply_pumptask_common',
    ],
    removes: 'one',
  },
  /** No screen adds entries to this list, nor to `lastReportForPipeTaskStandby`. */
  lastReportForPumpTaskStandby: { key: 'pumpTaskID', others: ['taskID'], types: [], removes: 'one' },
  lastReportForPipeTask: {
    key: 'pipeTaskID',
    others: ['taskID'],
    types: [
      'report_apply_pipetask_cancel',
      'report_apply_pipetask_pause',
      'report_apply_pipetask_resume',
      'report_apply_pipetask_common',
    ],
    removes: 'one',
  },
  lastReportForPipeTaskStandby: { key: 'pipeTaskID', others: ['taskID'], types: [], removes: 'one' },
  lastAlterForOrder: {
    key: 'taskID',
    others: ['taskDetailID'],
    types: ['confirm_order_change'],
    removes: 'all',
  },
  lastReportCubic: { key: 'taskID', others: ['taskDetailID'], types: ['report_remainamount'], removes: 'all' },
  lastReportStageCubic: {
    key: 'taskID',
    others: ['taskDetailID'],
    types: ['report_phasedeliveramount'],
    removes: 'all',
  },
  lastReportAmount: {
    key: 'taskID',
    others: ['taskDetailID'],
    types: ['report_apply_modifyamount'],
    removes: 'all',
  },
  lastReportResume: { key: 'taskID', others: ['taskDetailID'], types: ['report_apply_resume'], removes: 'all' },
  lastReportReturn: {
    key: 'taskDetailID',
    others: ['taskID'],
    types: ['report_apply_prd_task_detail_return'],
    removes: 'all',
  },
  lastReportForCar: {
    key: 'carID',
    others: ['taskDetailID', 'taskID'],
    types: ['report_mixing_car_breakdown', 'report_mixing_car_maintenance_completed'],
    removes: 'all',
  },
} as const satisfies Record<string, ReportList>

export type ReportListName = keyof typeof REPORT_LISTS
export const REPORT_LIST_NAMES = Object.keys(REPORT_LISTS) as ReportListName[]

/** The type of a withdrawn report, and the record that it was about. */
export type WithdrawnReport = { msgType: string } & Partial<Record<ReportKey, string>>

/** Reads a list from local storage. The first entry is empty and belongs to no record. */
export function getReports(name: ReportListName): PendingReport[] {
  return LocalStore.readJson(name, isReportList) ?? [emptyReport(name)]
}

export function findReport(
  name: ReportListName,
  id: string | undefined,
  reports = getReports(name),
): PendingReport | undefined {
  const { key } = REPORT_LISTS[name]
  return id ? reports.find((entry) => entry[key] === id) : undefined
}

/** Updates the entry of the record that `report` belongs to, or adds one. */
export function saveReport(name: ReportListName, report: Partial<PendingReport>): void {
  const reports = getReports(name)
  const entry = findReport(name, report[REPORT_LISTS[name].key], reports)
  if (entry) Object.assign(entry, report)
  else reports.push({ ...emptyReport(name), ...report })
  LocalStore.set(name, JSON.stringify(reports))
}

/** Returns the list that a message type belongs to. */
export function findReportList(msgType: string): ReportListName | undefined {
  return REPORT_LIST_NAMES.find((name) => (REPORT_LISTS[name].types as readonly string[]).includes(msgType))
}

/** Removes a withdrawn report from the list. */
export function removeReport(name: ReportListName, id: string | undefined): void {
  const reports = getReports(name)
  const entry = findReport(name, id, reports)
  if (!entry) return
  if (REPORT_LISTS[name].removes === 'one' && entry.count > 1) entry.count -= 1
  else reports.splice(reports.indexOf(entry), 1)
  LocalStore.set(name, JSON.stringify(reports))
}

function emptyReport(name: ReportListName): PendingReport {
  const { key, others } = REPORT_LISTS[name]
  const ids = Object.fromEntries([key, ...others].map((field) => [field, '']))
  return { ...ids, time: 0, content: '', count: 0 }
}

function isReportList(value: unknown): value is PendingReport[] {
  return (
    Array.isArray(value) && value.every((entry) => typeof entry?.time === 'number' && typeof entry.count === 'number')
  )
}
