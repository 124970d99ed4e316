import { LocalStore } from '@/util/localStore'

/** An entry of a recent-report list: what the user has reported about one record in the current window. */
export interface PendingReport {
  /** Unix seconds of the first report in the window; 0 while there is none. */
  time: number
  /** Body text of the last report. */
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
  /** The field by which its entries are found. */
  key: ReportKey
  /** Types of the messages that belong to the list; after a withdrawal, the user may report again. */
  types: readonly string[]
}

export const REPORT_LISTS = {
  lastReportForOrder: {
    key: 'taskID',
    types: [
      'report_apply_cancel',
      'report_apply_pause',
      'report_apply_increasespeed',
      'report_apply_decreasespeed',
      'report_apply_constructionunit_common',
      'report_apply_salesman_common',
    ],
  },
  lastReportForWaybill: {
    key: 'taskDetailID',
    types: [
      'report_apply_prd_task_detail_transfermaterial',
      'report_apply_prd_task_detail_transferdestination',
      'report_apply_prd_task_detail_backtreat',
      'report_apply_prd_task_detail_constructionunittreat',
      'report_apply_prd_task_detail_common',
    ],
  },
  lastReportForAuxiliarybill: {
    key: 'auxiliaryID',
    types: ['report_apply_driverauxiliarybill_cancel', 'report_apply_driverauxiliarybill_common'],
  },
  lastReportForPumpTask: {
    key: 'pumpTaskID',
    types: [
      'report_apply_pumptask_cancel',
      'report_apply_pumptask_pause',
      'report_apply_pumptask_resume',
      'report_apply_pumptask_common',
    ],
  },
  lastReportForPumpTaskStandby: { key: 'pumpTaskID', types: [] },
  lastReportForPipeTask: {
    key: 'pipeTaskID',
    types: [
      'report_apply_pipetask_cancel',
      'report_apply_pipetask_pause',
      'report_apply_pipetask_resume',
      'report_apply_pipetask_common',
    ],
  },
  lastReportForPipeTaskStandby: { key: 'pipeTaskID', types: [] },
  lastAlterForOrder: { key: 'taskID', types: ['confirm_order_change'] },
  lastReportCubic: { key: 'taskID', types: ['report_remainamount'] },
  lastReportStageCubic: { key: 'taskID', types: ['report_phasedeliveramount'] },
  lastReportAmount: { key: 'taskID', types: ['report_apply_modifyamount'] },
  lastReportResume: { key: 'taskID', types: ['report_apply_resume'] },
  lastReportReturn: { key: 'taskDetailID', types: ['report_apply_prd_task_detail_return'] },
  lastReportForCar: { key: 'carID', types: ['report_mixing_car_breakdown', 'report_mixing_car_maintenance_completed'] },
} as const satisfies Record<string, ReportList>

export type ReportListName = keyof typeof REPORT_LISTS
export const REPORT_LIST_NAMES = Object.keys(REPORT_LISTS) as ReportListName[]

/** The type of a withdrawn report, and the record that it was about. */
export type WithdrawnReport = { msgType: string } & Partial<Record<ReportKey, string>>

export function reportsOf(name: ReportListName): PendingReport[] {
  return LocalStore.readJson(name, isReportList) ?? []
}

export function findReport(
  name: ReportListName,
  id: string | undefined,
  reports = reportsOf(name),
): PendingReport | undefined {
  const { key } = REPORT_LISTS[name]
  return id ? reports.find((entry) => entry[key] === id) : undefined
}

/** Changes the entry of the record that `report` names, or adds one. */
export function putReport(name: ReportListName, report: Partial<PendingReport>): void {
  const reports = reportsOf(name)
  const entry = findReport(name, report[REPORT_LISTS[name].key], reports)
  if (entry) Object.assign(entry, report)
  else reports.push({ time: 0, content: '', count: 0, ...report })
  LocalStore.set(name, JSON.stringify(reports))
}

/** The list that a message type belongs to. */
export function listOfType(msgType: string): ReportListName | undefined {
  return REPORT_LIST_NAMES.find((name) => (REPORT_LISTS[name].types as readonly string[]).includes(msgType))
}

/** Takes a withdrawn report off the list. */
export function takeBackReport(name: ReportListName, id: string | undefined): void {
  const reports = reportsOf(name)
  const entry = findReport(name, id, reports)
  if (!entry) return
  if (entry.count > 1) entry.count -= 1
  else reports.splice(reports.indexOf(entry), 1)
  LocalStore.set(name, JSON.stringify(reports))
}

function isReportList(value: unknown): value is PendingReport[] {
  return (
    Array.isArray(value) && value.every((entry) => typeof entry?.time === 'number' && typeof entry.count === 'number')
  )
}
