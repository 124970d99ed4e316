import { ReportTypes } from '@/config/vocabulary/reportTypes'
import type { TaskMessage } from '@/store/records/message'
import type { MixerCar } from '@/store/records/car'

const types = {
  maintain: ReportTypes.report_mixing_car_breakdown,
  finishedMaintain: ReportTypes.report_mixing_car_maintenance_completed,
}
export type CarReportKind = keyof typeof types

/** Returns the message to the plant that a truck has broken down or has been repaired. */
export function carReport(
  kind: CarReportKind,
  { carID, code, plateNumber }: MixerCar,
  body: string,
  role: string | undefined,
): Partial<TaskMessage> {
  const { type, title } = types[kind]
  return {
    carID,
    carNo: code,
    carPlateNumber: plateNumber,
    category: 'ptmcr_report',
    type,
    title,
    body,
    params: JSON.stringify({ role }),
  }
}
