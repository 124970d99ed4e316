import type { Feature } from '@/store/records/concrete'
import type { OrderFeature } from '@/store/records/order'

type FeatureValue = number | string | undefined

/** The two values of a selected feature. Early strength needs both; other features need at most the first. */
export type FeatureValues = readonly [first: FeatureValue, second: FeatureValue]

/** An order's feature as the app sends it. */
interface FeatureEntry {
  characteristicID: string
  numberCubic: number | string
  data2: number | string
  price: 0
}

const EARLY_STRENGTH = '早强'
const UNITS: Readonly<Record<string, string>> = { 百分比: '%', '千克/立方米': '千克/立方米' }

/** Converts an order's features into selected names and values, into text, and back. */
export const FeatureFormatter = {
  getFeatureShowString,
  getFeaturesSelectInfo,
  getFeaturesSelectValueInfo,
  getFeatureShowArray,
  getFeaturesValue,
}

/** Returns the features of an order as one text. */
function getFeatureShowString(features: readonly Feature[], selected: readonly OrderFeature[] | undefined): string {
  if (!selected?.length) return ''
  const names = getFeaturesSelectInfo(features, selected)
  // The names of the features are unknown: the list has not loaded, or the plant no longer offers them.
  if (!names.length) return '–'
  return getFeatureShowArray(features, names, getFeaturesSelectValueInfo(features, selected)).join(',')
}

function getFeaturesSelectInfo(features: readonly Feature[], selected: readonly OrderFeature[] | undefined): string[] {
  return withNames(features, selected).map(([name]) => name)
}

function getFeaturesSelectValueInfo(
  features: readonly Feature[],
  selected: readonly OrderFeature[] | undefined,
): Record<string, FeatureValues> {
  return Object.fromEntries(
    withNames(features, selected).map(([name, { numberCubic, data2 }]) => [name, [numberCubic, data2]]),
  )
}

function withNames(
  features: readonly Feature[],
  selected: readonly OrderFeature[] = [],
): [name: string, feature: OrderFeature][] {
  return selected.flatMap((orderFeature) => {
    const feature = features.find(({ featureID }) => featureID === orderFeature.characteristicID)
    return feature ? [[feature.name, orderFeature]] : []
  })
}

/**
 * Returns a text for each feature, or "无" if none is selected. Leaves out features whose value has a unit that `UNITS`
 * doesn't contain.
 */
function getFeatureShowArray(
  features: readonly Feature[],
  names: readonly string[],
  values: Readonly<Record<string, FeatureValues>>,
): string[] {
  if (!names.length) return ['无']
  return names.flatMap((name) => {
    const pair = values[name]
    if (name === EARLY_STRENGTH && pair) return `${name}${pair[0] ?? 0}天到达${pair[1] ?? 0}%`
    if (!Number(pair?.[0])) return name
    const unit = UNITS[features.find((feature) => feature.name === name)?.unit ?? '']
    return unit ? `${name}${pair?.[0]}${unit}` : []
  })
}

function getFeaturesValue(
  features: readonly Feature[],
  names: readonly string[] | undefined,
  values: Readonly<Record<string, FeatureValues>>,
): FeatureEntry[] {
  return (names ?? []).flatMap((name) => {
    const feature = features.find((item) => item.name === name)
    if (!feature) return []
    const [numberCubic = 0, data2 = 0] = values[name] ?? []
    return { characteristicID: feature.featureID, numberCubic, data2, price: 0 }
  })
}
