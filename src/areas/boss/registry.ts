import { defineAsyncComponent, h, type Component } from 'vue'
import { loadHereAnew } from '@/app/loadAnew'
import KroLoading from '@/common/page/KroLoading.vue'

type Chart = Component<{ title: string }>

/** All charts that an analysis can show. Those of one file load together, as soon as one of them is needed. */
export const AnalysisComponentRegistry = {
  ...load(() => import('./placeholders'), 'Com1', 'Com2'),
  ...load(
    () => import('./sales'),
    'CompContractQty',
    'CompContractAmount',
    'CompContractNumber',
    'CompContractNeedProvide',
    'CompContractTypeProportion',
    'CompContractAvgDistance',
    'CompContractOverProportion',
  ),
  ...load(() => import('./production'), 'CompProduceDaily', 'CompProduceAnnual', 'CompConsumeTrend'),
  ...load(
    () => import('./quality'),
    'CompStrengthNormalDistribution',
    'CompStrengthPassRate',
    'CompMaterialPassRate',
    'CompQualityAccident',
  ),
  ...load(
    () => import('./purchase'),
    'CompPurchaseCount',
    'CompSupplierProportion',
    'CompPurchasePriceTrend',
    'CompPriceCompared',
  ),
  ...load(
    () => import('./risk'),
    'CompIncomeList',
    'CompIncomeAmount',
    'CompArrearsCustomers',
    'CompCreditCustomers',
    'CompIncomeAnalysis',
    'CompRiskDispute',
  ),
  ...load(() => import('./riskRecords'), 'CompRisksForJudicial', 'CompRisksForBusiness'),
  ...load(
    () => import('./profit'),
    'CompFinanceTotal',
    'CompGrossProfit',
    'CompAllProportion',
    'CompFinanceProportion',
    'CompExpensesCount',
  ),
  ...load(
    () => import('./prices'),
    'CompConcretePrice',
    'CompMortarPrice',
    'CompCementPrice',
    'CompMineralPrice',
    'CompAshPrice',
    'CompStonePrice',
    'CompGravelPrice',
    'CompAdmixturePrice',
  ),
  ...load(() => import('./staff'), 'CompLastHrs', 'CompHrCount'),
  ...load(
    () => import('./group/companyCharts'),
    'CompTenantsContractQty',
    'CompTenantsContractAmount',
    'CompTenantsContractNumber',
    'CompTenantsContractNeedProvide',
    'CompTenantsContractAvgDistance',
    'CompTenantsContractOverProportion',
    'CompTenantsYieldInfo',
    'CompTenantsConsumeTrend',
    'CompTenantsStrengthPassRate',
    'CompTenantsGrossProfit',
    'CompTenantsIncomeAnalysis',
  ),
  ...load(() => import('./group/perVolumeCharts'), 'CompTenantsConsumeInfo', 'CompTenantsCostInfo'),
}

export type ChartName = keyof typeof AnalysisComponentRegistry

function load<K extends string>(file: () => Promise<Record<K, Component>>, ...names: K[]): Record<K, Chart> {
  const components = names.map((name) => [
    name,
    defineAsyncComponent({
      loader: async () => (await file())[name],
      loadingComponent: () => h(KroLoading, { loadingFlag: 0 }),
      errorComponent: () => h(KroLoading, { loadingFlag: 2, retry: loadHereAnew }),
    }),
  ])
  return Object.fromEntries(components) as Record<K, Chart>
}
