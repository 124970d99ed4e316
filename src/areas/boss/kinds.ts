import { keyed } from '@/config/vocabulary/tables'
import type { ChartName } from './registry'

/** A page of charts from top to bottom. The page and each chart have a title. */
export interface AnalysisKind {
  name: string
  dispName: string
  componets: readonly { name: ChartName; dispName: string }[]
}

/** Analyses by name. The tiles on the boss's home screen pass this name to the analysis page. */
export const AnalysisKindTable = keyed('name', {
  salesAnalysis: kind('销售分析', {
    CompContractQty: '新签合同数趋势与同比',
    CompContractAmount: '新签合同额趋势与同比',
    CompContractNumber: '新签合同方量同比',
    CompContractNeedProvide: '待供合同方量',
    CompContractTypeProportion: '合同分类占比',
    CompContractAvgDistance: '服务半径趋势',
  }),
  productAnalysis: kind('生产分析', {
    CompProduceDaily: '当前生产方量',
    CompProduceAnnual: '产量跟踪对比',
    CompConsumeTrend: '原材料消耗分析',
  }),
  qualityAnalysis: kind('质量分析', {
    CompStrengthNormalDistribution: '强度正态分布',
    CompStrengthPassRate: '强度合格率',
    CompMaterialPassRate: '原材料合格率',
  }),
  purchaseAnalysis: kind('采购分析', {
    CompPurchaseCount: '原材料应付与实付走势',
    CompSupplierProportion: '原材料厂商占比',
  }),
  riskAnalysis: kind('风控分析', {
    CompIncomeList: '统计数值',
    CompIncomeAmount: '应收与实收走势',
    CompArrearsCustomers: '欠款客户排行',
    CompCreditCustomers: '失信客户排行',
    CompIncomeAnalysis: '回款分析',
    CompRiskDispute: '纠纷分析',
    CompRisksForJudicial: '司法风险分析',
    CompRisksForBusiness: '经营风险分析',
  }),
  profitAnalysis: kind('盈利分析', {
    CompFinanceTotal: '应收应付分析',
    CompGrossProfit: '毛利分析',
    CompAllProportion: '成本总体分析',
    CompFinanceProportion: '成本其它分析',
  }),
  marketAnalysis: kind('行情分析', {
    CompConcretePrice: '当地商砼信息价与全国指数',
    CompMortarPrice: '当地砂浆信息价与全国指数',
    CompCementPrice: '当地水泥信息价与全国指数',
    CompMineralPrice: '当地矿粉信息价与全国指数',
    CompAshPrice: '当地粉煤灰信息价与全国指数',
    CompStonePrice: '当地石子信息价与全国指数',
    CompGravelPrice: '当地砂信息价与全国指数',
    CompAdmixturePrice: '当地外加剂信息价与全国指数',
  }),
  humanResourcesAnalysis: kind('人力资源', {
    CompLastHrs: '人力资源统计',
    CompHrCount: '员工人数走势',
  }),
  salesAnalysisGroup: kind('销售分析', {
    CompTenantsContractQty: '厂商新签合同数趋势与同比(单位:个)',
    CompTenantsContractAmount: '厂商新签合同额趋势与同比(单位:万元)',
    CompTenantsContractNumber: '厂商新签合同方量趋势与同比(单位:万方)',
    CompTenantsContractNeedProvide: '厂商待供合同方量趋势与同比(单位:万方)',
    CompTenantsContractAvgDistance: '厂商服务半径趋势与同比(单位:公里)',
    CompTenantsContractOverProportion: '厂商销售方量完成率',
  }),
  productAnalysisGroup: kind('生产分析', {
    CompTenantsYieldInfo: '厂商产量分析',
    CompTenantsConsumeTrend: '厂商原材料消耗分析',
    CompTenantsConsumeInfo: '厂商消耗分析',
  }),
  qualityAnalysisGroup: kind('质量分析', {
    CompTenantsStrengthPassRate: '厂商强度合格率分析',
  }),
  profitAnalysisGroup: kind('盈利分析', {
    CompTenantsGrossProfit: '厂商毛利及毛利率分析',
    CompTenantsCostInfo: '厂商成本分析',
    CompTenantsIncomeAnalysis: '厂商回款分析',
  }),
})

function kind(dispName: string, charts: Partial<Record<ChartName, string>>): Omit<AnalysisKind, 'name'> {
  return {
    dispName,
    componets: (Object.entries(charts) as [ChartName, string][]).map(([name, dispName]) => ({ name, dispName })),
  }
}
