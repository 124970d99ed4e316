import { fixedChoices, type Party, type ReportChoices, type ReportSubject } from '@/common/reports/exceptionReport'
import type { RoleGroupName } from '@/config/roles/roleGroups'
import type { AuxiliaryBill } from '@/store/records/auxiliaryBill'
import type { Order } from '@/store/records/order'
import type { Waybill, WaybillState } from '@/store/records/waybill'

const breakdowns: Record<string, Party> = { 轮胎炸了: '供应方', 车开不了: '供应方', 交通事故: '供应方' }

const driverChoices: ReportChoices = {
  exception: breakdowns,
  handle: ['请求转料', '请求转场', '回厂处理', '工地处理', '其他方案'],
  handleTime: ['半小时内', '1小时内', '1小时以上'],
}

const siteProblems: Record<string, Party> = {
  工地未准备好: '施工方',
  施工异常: '施工方',
  工地停工: '施工方',
  接管异常: '施工方',
  汽车泵异常: '施工方',
  地泵异常: '施工方',
  车载泵异常: '施工方',
  天气异常: '其他',
}
const times = ['半小时内', '1小时内', '2小时内', '2小时以上']
const beforeUnloading: ReportChoices = { exception: siteProblems, handle: ['暂停发货'], handleTime: times }
const unloadingOrLater: ReportChoices = {
  exception: { 质量不合格: '供应方', ...siteProblems },
  handle: ['回厂处理', '工地处理'],
  handleTime: times,
}

/** Problems that the site could report, by the state of the waybill. Customers have no button for the form. */
const customerChoices: Partial<Record<WaybillState, ReportChoices>> = {
  ptds_producing: beforeUnloading,
  ptds_delivering: beforeUnloading,
  ptds_delaying: beforeUnloading,
  ptds_unloading: unloadingOrLater,
  ptds_returning: unloadingOrLater,
}

/** No predefined choices: the user writes the report in their own words. */
const freeText: ReportChoices = { exception: {}, handle: [] }

export function waybillReport(
  { taskDetailID, taskDetailNo, state }: Pick<Waybill, 'taskDetailID' | 'taskDetailNo' | 'state'>,
  { taskID, taskNo }: Pick<Order, 'taskID' | 'taskNo'>,
  role: RoleGroupName | undefined,
): ReportSubject {
  const isDriver = role === 'driver' || role === 'fleet'
  const choices = isDriver ? driverChoices : role === 'customer' ? customerChoices[state] : undefined
  return {
    group: 'waybill',
    about: { taskID, taskNo, subtaskType: 'ptmst_detail', subtaskID: taskDetailID, subtaskNo: taskDetailNo },
    partyOfTypedCause: '',
    ...fixedChoices(choices ?? freeText),
  }
}

export function auxiliaryReport({ taskID, projectName, auxiliaryID }: AuxiliaryBill): ReportSubject {
  return {
    group: 'driverauxiliarybill',
    about: { taskID, projectName, subtaskType: 'ptmst_auxiliary', subtaskID: auxiliaryID },
    ...fixedChoices({ exception: breakdowns, handle: ['取消辅助单', '其他方案'] }),
  }
}
