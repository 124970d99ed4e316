import { atLeast, atMost, filled, moreThan, getReasonRules, type Rule } from '@/common/form/rules'
import type { FieldSpecs } from '@/common/form/useForm'
import { sentVolume } from '@/common/waybills/waybillState'
import type { SimpleInfo, SimpleInfoRow } from '@/common/record/KroShowSimpleInfo.vue'
import { ReportTypes } from '@/config/vocabulary/reportTypes'
import type { TaskMessage } from '@/store/records/message'
import type { WaybillSignBody } from '@/store/records/waybill'
import { IsoDateUtil } from '@/util/isoDateUtil'
import type { WaybillAndOrder } from '../useCurrentWaybill'

/** The accepted and the returned volume of a truckload, and the reason for the return. */
export interface ReturnedLoad {
  signCubic: number | null
  surplusCubic: number | null
  presetReason: string
  otherReason: string
  responsible: string
}

export const RETURN_REASONS = ['质量不合格', '送货超时', '方量多送']
export const RETURN_PARTIES = ['施工方', '供应方', '第三方']

/** Returns the form's initial values: the site accepts the whole truckload. */
export function getInitialValues(signCubic = 0): ReturnedLoad {
  return { signCubic, surplusCubic: 0, presetReason: '', otherReason: '', responsible: '施工方' }
}

export const SIGN_RULES: readonly Rule<unknown>[] = [filled('签收方量不能为空'), atLeast(0, '签收方量不能小于0')]

export function surplusRules(total = Infinity): { sign: Rule<unknown>[]; surplus: Rule<unknown>[] } {
  return {
    sign: [...SIGN_RULES, atMost(total, `剩退料回报，签收方量不能大于发货方量${total}方`)],
    surplus: [moreThan(0, '剩退方量不能为0'), atMost(total, `剩余方量必须小于等于${total}方`)],
  }
}

/** Returns the fields for the reason of a return. The signature form hides them unless concrete is returned. */
export function reasonFields({ presetReason }: ReturnedLoad, visible = true): FieldSpecs<ReturnedLoad> {
  const otherReasonRules = presetReason ? [] : getReasonRules('剩退原因')
  return {
    presetReason: { label: '剩退原因', visible },
    otherReason: { label: '其他原因:', visible, rules: otherReasonRules },
    responsible: { label: '责任方', visible },
  }
}

export function returnMessage(
  { waybill, order }: WaybillAndOrder,
  { signCubic, surplusCubic, presetReason, otherReason, responsible }: ReturnedLoad,
  role: string | undefined,
): Partial<TaskMessage> {
  const { type, title } = ReportTypes.report_apply_prd_task_detail_return
  const reason = presetReason + otherReason
  return {
    taskID: order.taskID,
    subtaskType: 'ptmst_detail',
    subtaskID: waybill.taskDetailID,
    subtaskNo: waybill.taskDetailNo,
    attachments: [],
    type,
    title,
    body: `该货单签收${signCubic}方,剩退料${surplusCubic}方,剩退原因:${reason}(${responsible}为责任方)。`,
    category: 'ptmcr_report',
    params: JSON.stringify({
      signCubic,
      surplusCubic,
      refuseNotes: reason,
      responsibleParty: responsible,
      suspendReason: reason,
      suspendNotes: reason,
      role,
    }),
  }
}

/** Returns the request body that signs for a truckload of which nothing is returned. */
export function signBody(signVolume: number, receiverID: string | undefined): WaybillSignBody {
  return {
    source: 'prso_manual',
    signVolume,
    pendingVolume: 0,
    grossWeight: 0,
    netWeight: 0,
    recycleVolume: 0,
    returnReason: '',
    returnRemark: '',
    returnResponsibleParty: '',
    receiverID,
    receiveRemark: '',
  }
}

/**
 * Returns the summary of the waybill above a form. For the signature form, `signing` adds the waybill's state, and the
 * signed volume even if it is 0.
 */
export function getWaybillSummary({ waybill, order }: WaybillAndOrder, signing?: { state: string }): SimpleInfo {
  const { projectName, taskDetailNo, constructionSite, carNo, carPlateNumber = '', signVolume } = waybill
  const signed: SimpleInfoRow = { title: '签收方量', value: `${signVolume ?? 0}方` }
  return {
    title: projectName,
    props: [
      { title: '发货编号', value: taskDetailNo },
      { title: '施工部位', value: constructionSite },
      { title: '强度标号', value: order.strengthNo ?? '' },
      { title: '车辆编号', value: `${carNo} - ${carPlateNumber}` },
      ...(signing ? [{ title: '状态', value: signing.state }] : []),
      { title: '发货方量', value: sentVolume(waybill) },
      ...(signing || signVolume ? [signed] : []),
      { title: '到达时间', value: IsoDateUtil.time2LocalTime(waybill.arriveTime) },
    ],
  }
}
