/** Volumes produced, in cubic metres. The last three fields exist only for single companies, not for groups. */
export interface ProduceTotals {
  todayQty?: number
  monthQty?: number
  yearQty?: number
  /** Volume still to be delivered this year, in 10,000 m³. */
  yearDeliveryQty?: number
  /** In 10,000 yuan. */
  yearSales?: number
  /** Payments received, in 10,000 yuan. */
  yearRebate?: number
}

/** Volumes by hour, day or month, poured with and without a pump. */
export interface ProduceSplit {
  pump?: Pick<DatedValue, 'value'>[]
  unPump?: Pick<DatedValue, 'value'>[]
}

/**
 * A value with its date. The last two characters of `date` are the month or the day. For an hour, it's a time such as
 * "14:00". Some companies' values are strings.
 */
export interface DatedValue {
  date: string
  value?: number | string
}

export interface NamedValue {
  name: string
  value?: number
}

/** Values by month or day, starting with January or the oldest day. */
export type Series = (number | string | DatedValue)[]

/** A company of the group. */
export interface GroupTenant {
  tenant_id: string
  tenant_name: string
}

/** The values of one company of the group. */
export interface TenantSeries {
  tenant_id: string
  value?: DatedValue[]
}

export interface TenantProfit {
  tenant_id: string
  value?: { date: string; grossProfit?: number | string; percent?: number | string }[]
}

/** The materials in a cubic metre of one company's concrete, in kilograms or in yuan. */
export interface TenantPerVolume {
  tenantId: string
  aveStrength?: number
  value?: { material_type: number; perConsumes?: number; perPrice?: number }[]
}

/**
 * The materials that a company or a group has used today, in tons. `mineral` is slag powder, `ash` is fly ash, and
 * `gravel` is sand.
 */
export type MaterialAmounts = Record<'cement' | 'mineral' | 'ash' | 'stone' | 'gravel' | 'admixture', number>

/** Quality accidents or lawsuits of one kind, and their cost in 10,000 yuan. */
export interface CostlyCount {
  name: string
  count?: number
  account?: number
}

export interface FinanceRow {
  date: string
  receivable?: number
  payable?: number
  received?: number
  paid?: number
}

/** A legal or business risk, such as a hearing, a penalty or a pledge. Each kind has different fields. */
export interface RiskRecord {
  sid?: string
  date?: string
  reason?: string
  plaintiff?: string
  defendant?: string
  announcement_type?: string
  deciding_organ?: string
  enterprise_name?: string
  stock_right?: string
  pawnee?: string
  pledgor?: string
}

/** Data of the statistics for managers. Any field of an object may be missing. */
export interface BossStatistics {
  produceAll: ProduceTotals
  produceCount: ProduceSplit
  purchaseCount: Lists<'payable' | 'actually'>
  suppliers: string[]
  supplierProportion: NamedValue[]
  financeProportion: NamedValue[]
  allProportion: NamedValue[]
  cementPrice: object
  concretePrice: object
  contractQty: Lists<'thisYear' | 'lastYear'>
  contractAmount: Lists<'thisYear' | 'lastYear'>
  contractNumber: Lists<'thisYear' | 'lastYear'>
  contractAvgDistance: Lists<'thisYear' | 'lastYear'>
  arrearsCustomers: NamedValue[]
  creditCustomers: NamedValue[]
  produceDaily: Partial<Record<'planQty' | 'produceQty', number>>
  produceAnnual: Lists<'total' | 'pump' | 'totalLast'>
  incomeAmount: Lists<'payable' | 'actually'>
  incomeList: Partial<Record<'incomeAmount' | 'notOverdueAmount' | 'overdueAmount' | 'planIncomeAmount', number>>
  incomeAnalysis: Lists<'all' | 'cash' | 'acceptance' | 'commercial'>
  hrCount: DatedValue[]
  lastHrs: Partial<
    Record<'total_count' | 'tobe_employed' | 'tobe_regular' | 'tobe_leave' | 'expire' | 'actual_investment', number>
  >
  riskEnterprisesForJudicial: string[]
  risksForJudicial: RiskRecord[]
  riskEnterprisesForBusiness: string[]
  risksForBusiness: RiskRecord[]
  contractTypeProportion: NamedValue[]
  expectedStrength: number[]
  strengthNormalDistribution: { actualStrength: number | string; count?: number | string }[]
  strengthPassRate: Partial<Record<'thisYear' | 'lastYear', DatedValue[]>>
  materialQualitySuppliers: string[]
  materialPassRate: DatedValue[]
  consumeTrend: Lists<'thisYear' | 'lastYear'>
  consumeToday: Partial<MaterialAmounts>
  grossProfit: Partial<Record<'dataPurchase' | 'dataSale', DatedValue[]>>
  lastFinanceTotal: Partial<
    Record<'account_receivable' | 'account_payable' | 'account_received' | 'account_paid' | 'account_balance', number>
  >
  financeTotalInfo: FinanceRow[]
  riskDispute: CostlyCount[]
  contractOverProportion: NamedValue[]
  contractNeedProvide: Lists<'thisYear' | 'lastYear'>
  expensesCount: { type: string; value: DatedValue[] }[]
  priceArea: string[]
  priceCompared: Lists<'infoPrice' | 'salePrice'>
  priceInfo: { value: number }[]
  areaInfo: string[]
  qualityAccident: CostlyCount[]
  purchasePriceTrend: Lists<'purchasePrice' | 'infoPrice' | 'salePrice'>
  incomeSource: string[]
  allTenants: GroupTenant[]
  tenantsStrengthPassRate: TenantSeries[]
  tenantsYieldInfo: TenantSeries[]
  tenantsConsumeToday: Partial<MaterialAmounts>
  tenantsConsumeTrend: TenantSeries[]
  tenantsCostInfo: TenantPerVolume[]
  tenantsConsumeInfo: TenantPerVolume[]
  tenantsGrossProfit: TenantProfit[]
  tenantsContractQty: TenantSeries[]
  tenantsContractAmount: TenantSeries[]
  tenantsContractNumber: TenantSeries[]
  tenantsContractNeedProvide: TenantSeries[]
  tenantsContractAvgDistance: TenantSeries[]
  tenantsContractOverProportion: Partial<Record<'countAll' | 'countFinished', { tenant_id: string; value: number }[]>>
  tenantsIncomeAnalysis: TenantSeries[]
  tenantsProduceAll: ProduceTotals
  tenantsProduceCount: TenantSeries[]
}

type Lists<K extends string> = Partial<Record<K, Series>>
