import type { AnalysisChart } from '@/common/charts/analysis'
import { seriesDrawing } from '@/common/charts/drawings'
import { byDate, periodTabs } from '@/common/charts/periods'
import type { FinanceRow } from '@/store/records/boss'
import { bossRequest } from './bossChart'

const SERIES = { 应付: 'payable', 应收: 'receivable', 已付: 'paid', 已收: 'received' } as const

export const financeChart: AnalysisChart<FinanceRow[]> = {
  controls: [periodTabs('thisYear', 'lastYear', 'tenDays')],
  load: bossRequest('fetchBossFinanceTotalInfo'),
  lines: 2,
  draw: (rows, { timeLimit }) =>
    seriesDrawing({
      period: timeLimit,
      series: Object.entries(SERIES).map(([name, field]) => ({
        name,
        type: 'bar',
        data: byDate(
          rows.map(({ date, [field]: value }) => ({ date, value })),
          timeLimit,
        ),
        formatValue: (amount) => `${amount}万元`,
      })),
    }),
}
