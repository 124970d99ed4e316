import { defineChart } from '@/common/charts/analysis'
import { seriesDrawing } from '@/common/charts/drawings'
import { bossRequest } from './bossChart'

export const CompConcretePrice = priceChart('8', '商砼信息价')
export const CompMortarPrice = priceChart('7', '砂浆信息价')
export const CompCementPrice = priceChart('1', '水泥信息价', '水泥信息价')
export const CompMineralPrice = priceChart('2', '矿粉信息价')
export const CompAshPrice = priceChart('3', '粉煤灰信息价')
export const CompStonePrice = priceChart('4', '石子信息价')
/** Prices of sand, despite the name. */
export const CompGravelPrice = priceChart('5', '砂信息价')
export const CompAdmixturePrice = priceChart('6', '外加剂信息价')

/** Defines a chart of a material's official monthly prices in an area. */
function priceChart(materialType: string, name: string, axis = '信息价') {
  return defineChart({
    controls: [
      { key: 'area', label: '地区', names: (_, signal) => bossRequest('fetchBossAreaInfo')({ materialType }, signal) },
    ],
    load: (query, signal) => bossRequest('fetchBossPriceInfo')({ ...query, materialType }, signal),
    draw: (prices) =>
      seriesDrawing({
        period: 'thisYear',
        axes: [{ name: axis, startsNearMinimum: true }],
        series: [
          { name, data: prices.map(({ value }) => value), formatValue: (price) => `${price}元/立方米` },
          // There is no monthly data for this index yet, but users expect it in the legend.
          { name: '全国指数', data: [], formatValue: String },
        ],
      }),
  })
}
