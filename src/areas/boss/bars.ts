import type { ShareBar } from '@/common/charts/ShareBars.vue'
import type { BossStatistics } from '@/store/records/boss'
import { keepOneDecimal, keepTwoDecimal } from '@/util/values'

/** Amounts are shown in units of ten thousand yuan (万), except the account balance. */
const TEN_THOUSAND = 10_000

/** Returns bars for this month's payments. `overdueAmount` and `notOverdueAmount` have no bar, but affect the scale. */
export function incomeBars(response: BossStatistics['incomeList'] = {}): ShareBar[] {
  const { planIncomeAmount: planned = 0, incomeAmount: income = 0, notOverdueAmount = 0, overdueAmount = 0 } = response
  const largest = Math.max(planned, income, notOverdueAmount, overdueAmount) || 1
  const completionRate = planned ? income / planned : 0
  return [
    { title: '本月计划回款', text: `${keepTwoDecimal(planned / TEN_THOUSAND)}万`, share: planned / largest },
    { title: '本月回款', text: `${keepTwoDecimal(income / TEN_THOUSAND)}万`, share: income / largest },
    { title: '本月计划完成率', text: `${keepTwoDecimal(100 * completionRate)}%`, share: completionRate },
  ]
}

/** Returns bars for the company's balance, its payables and receivables, and the amounts paid and received. */
export function accountBars(response: BossStatistics['lastFinanceTotal'] = {}): ShareBar[] {
  const amounts = {
    应付: response.account_payable ?? 0,
    应收: response.account_receivable ?? 0,
    已付: response.account_paid ?? 0,
    已收: response.account_received ?? 0,
  }
  const largest = Math.max(...Object.values(amounts)) || 1
  return [
    { title: '账户余额', text: `${keepOneDecimal(response.account_balance ?? 0)}元` },
    ...Object.entries(amounts).map(([title, amount]) => ({
      title,
      text: `${keepOneDecimal(amount / TEN_THOUSAND)}万`,
      share: amount / largest,
    })),
  ]
}
