import { orderSummary, speedRow, volumeBars } from '@/common/orders/orderSummary'
import type { SimpleInfo } from '@/common/record/KroShowSimpleInfo.vue'
import { ReportTypes, type ReportTypeCode } from '@/config/vocabulary/reportTypes'
import type { TaskMessage } from '@/store/records/message'
import type { ReportListName } from '@/store/modules/reportLists'
import type { Order } from '@/store/records/order'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { keepTwoDecimal } from '@/util/values'

/** The site's request: the volume to add to the one reported so far (negative to reduce it), and the delivery speed. */
export interface Supply {
  stageConstructionCubic: number | null
  estimatedConstructionSpeed: number | null
}

interface SupplyReport {
  type: ReportTypeCode
  list: ReportListName
  title: string
  button: string
  /** Message after the report was sent. */
  successMessage: string
  /** Message for a volume that is missing or 0. */
  emptyVolumeMessage: string
  /** Beginning of the report's text. */
  bodyStart: string
  initialValues: (order: Order) => Supply
  summary: (order: Order) => SimpleInfo
}

export const SUPPLY_REPORTS = {
  resume: {
    type: 'report_apply_resume',
    list: 'lastReportResume',
    title: '恢复供应',
    button: '确定',
    successMessage: '恢复供应回报成功',
    emptyVolumeMessage: '方量追加(减)不能为空',
    bodyStart: '恢复供应 方量追加(减)',
    // Starts with 10 even if `minAddition` is higher, unlike the report below.
    initialValues: ({ ecphScheduler }) => ({
      stageConstructionCubic: 10,
      estimatedConstructionSpeed: ecphScheduler || 35,
    }),
    summary: (order) => supplySummary(order, '发货方量', order.deliverCa),
  },
  amount: {
    type: 'report_apply_modifyamount',
    list: 'lastReportAmount',
    title: '方量回报',
    button: '提交回报申请',
    successMessage: '方量回报成功',
    emptyVolumeMessage: '方量追加不能为空',
    bodyStart: '方量追加',
    initialValues: (order) => ({
      stageConstructionCubic: Math.max(10, minAddition(order)),
      estimatedConstructionSpeed: order.scheduledEcph || order.ecphScheduler || 35,
    }),
    summary(order) {
      const { title, props } = supplySummary(order, '累计方量', order.statisticsCa)
      return { title, props: [...props, speedRow('供货速度', order.scheduledEcph || undefined)] }
    },
  },
} as const satisfies Record<string, SupplyReport>

/** Returns the smallest addition that keeps the reported volume one cubic metre above the delivered volume. */
export function minAddition({ deliverCa = 0, reportCa = 0 }: Partial<Order>): number {
  return keepTwoDecimal(deliverCa - reportCa + 1)
}

export function supplyMessage(
  { type, bodyStart }: SupplyReport,
  { taskID, reportCa = 0 }: Pick<Order, 'taskID' | 'reportCa'>,
  { stageConstructionCubic, estimatedConstructionSpeed }: Supply,
  role: string | undefined,
): Partial<TaskMessage> {
  const calculateCA = keepTwoDecimal(reportCa + (stageConstructionCubic ?? 0))
  return {
    taskID,
    category: 'ptmcr_report',
    attachments: [],
    type,
    title: ReportTypes[type].title,
    body: `${bodyStart}${stageConstructionCubic}方, 累计报方为${calculateCA},供货速度为${estimatedConstructionSpeed}方/小时。`,
    params: JSON.stringify({ reportCa, stageConstructionCubic, calculateCA, estimatedConstructionSpeed, role }),
  }
}

function supplySummary(order: Order, title: string, sent = 0): SimpleInfo {
  const { scheduledCa, reportCa, signVolume = 0 } = order
  return orderSummary(order, [
    { title: '开盘时间', value: IsoDateUtil.time2LocalTime(order.openingTime) },
    ...volumeBars(order, [
      ['计划方量', scheduledCa, '#2a82e4'],
      ['累计报方', reportCa, '#a5d63f'],
      [title, sent, '#00baad'],
      ['签收方量', signVolume, '#ff8d1a'],
      ['待签方量', keepTwoDecimal(sent - signVolume), '#ffeb3b'],
    ]),
  ])
}
