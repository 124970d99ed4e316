import { defineChart } from '@/common/charts/analysis'
import { pieDrawing, seriesDrawing } from '@/common/charts/drawings'
import { byPosition, months, periodTabs } from '@/common/charts/periods'
import { formatNum, keepOneDecimal } from '@/util/values'
import { bossChart, bossRequest } from './bossChart'
import { materialTabs } from './materials'

const formatAmount = (amount: number) => `${keepOneDecimal(amount)}万元`

/** Compares the amounts payable for a material with the amounts paid. */
export const CompPurchaseCount = bossChart('fetchBossPerchageCount', {
  controls: [
    { key: 'supplier', label: '供应商', names: bossRequest('fetchSuppliers'), all: true },
    periodTabs('thisYear', 'lastYear', 'tenDays'),
    materialTabs,
  ],
  draw: ({ payable, actually }, { timeLimit }) =>
    seriesDrawing({
      period: timeLimit,
      series: [
        { name: '采购额(应付)', data: byPosition(payable), formatValue: formatAmount },
        { name: '实付', data: byPosition(actually), formatValue: formatAmount },
      ],
    }),
})

export const CompSupplierProportion = bossChart('fetchBossSupplierProportion', {
  controls: [{ ...periodTabs('today', 'thisMonth', 'thisYear', 'lastYear'), initialValue: 'thisYear' }, materialTabs],
  height: 256,
  bare: true,
  draw: (slices) =>
    pieDrawing({
      name: '原材料厂商占比',
      slices,
      formatValue: ({ name, value, share }) => `${name}: ${formatNum(value)}吨 (${share}%)`,
    }),
})

/** Compares the company's price for a material with the official one, and with the selling price of concrete. */
export const CompPurchasePriceTrend = defineChart({
  controls: [
    { key: 'area', label: '地区', names: bossRequest('fetchBossAreaInfo'), dependsOnOthers: true },
    periodTabs('thisYear', 'lastYear'),
    materialTabs,
  ],
  // If there are no areas to choose from, `query` has none.
  load: (query, signal) => bossRequest('fetchBossPurchasePriceTrend')({ area: '', ...query }, signal),
  draw: ({ purchasePrice, infoPrice, salePrice }) =>
    seriesDrawing({
      labels: months,
      series: [
        { name: '采购价格', data: byPosition(purchasePrice), formatValue: (price) => `${price}元/吨` },
        { name: '当地信息价', data: byPosition(infoPrice), formatValue: (price) => `${price}元/吨` },
        { name: '商砼销售价格', data: byPosition(salePrice), formatValue: (price) => `${price}元/方` },
      ],
    }),
})

export const CompPriceCompared = defineChart({
  controls: [{ key: 'area', label: '地区', names: bossRequest('fetchBossPriceArea') }],
  load: (query, signal) => bossRequest('fetchBossPriceCompared')({ area: '', ...query }, signal),
  draw: ({ infoPrice, salePrice }) =>
    seriesDrawing({
      labels: months,
      series: [
        { name: '信息价', data: byPosition(infoPrice), formatValue: (price) => `${price}元/方` },
        { name: '销售价', data: byPosition(salePrice), formatValue: (price) => `${price}元/方` },
      ],
    }),
})
