import { defineAsyncComponent, h, type Component } from 'vue'
import KroLoading from '@/common/list/KroLoading.vue'

type Chart = Component<{ title: string }>

/** The charts that an analysis can show; each loads with the first of its file that is needed. */
export const AnalysisComponentRegistry = {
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
}

function load<K extends string>(file: () => Promise<Record<K, Component>>, ...names: K[]): Record<K, Chart> {
  const components = names.map((name) => [
    name,
    defineAsyncComponent({
      loader: async () => (await file())[name],
      errorComponent: () => h(KroLoading, { loadingFlag: 2 }),
    }),
  ])
  return Object.fromEntries(components) as Record<K, Chart>
}
