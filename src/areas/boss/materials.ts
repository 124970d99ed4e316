import type { TabRow } from '@/common/charts/analysis'

const MATERIALS = ['水泥', '矿粉', '粉煤灰', '石子', '砂', '外加剂']

/** Tabs for the raw materials, which the services number from 1. */
export const materialTabs: TabRow = {
  key: 'materialType',
  tabs: MATERIALS.map((title, index) => ({ title, value: String(index + 1) })),
}
