/** Default colors of the series, in order. There are many, because large groups have many companies. */
export const PALETTE = [
  '#2ec7c9',
  '#b6a2de',
  '#5ab1ef',
  '#ffb980',
  '#d87a80',
  '#8d98b3',
  '#e5cf0d',
  '#97b552',
  '#95706d',
  '#dc69aa',
  '#07a2a4',
  '#9a7fd1',
  '#588dd5',
  '#f5994e',
  '#c05050',
  '#59678c',
  '#c9ab00',
  '#7eb00a',
  '#6f5553',
  '#c14089',
] as const

/** Returns a chart theme with the app's colors and font. A canvas can't use CSS variables, so it needs their values. */
export function chartTheme(style: CSSStyleDeclaration): object {
  const color = (name: string) => style.getPropertyValue(`--${name}`).trim()
  const fontSize = parseFloat(style.fontSize)
  const axis = {
    axisLine: { lineStyle: { color: color('text-faint') } },
    axisTick: { lineStyle: { color: color('text-faint') } },
    axisLabel: { color: color('text-soft'), fontSize },
    splitLine: { lineStyle: { color: color('line') } },
  }
  return {
    color: PALETTE,
    // On cheap phones, an animation would double the time until a chart is complete.
    animation: false,
    textStyle: { fontFamily: style.fontFamily },
    categoryAxis: { ...axis, splitLine: { show: false } },
    valueAxis: {
      ...axis,
      axisLine: { show: false },
      axisTick: { show: false },
      // If not all labels fit, the ones at the ends of the axis are the most useful.
      axisLabel: { ...axis.axisLabel, hideOverlap: true, showMinLabel: true, showMaxLabel: true },
    },
    bar: { label: { color: color('text'), fontSize } },
    tooltip: {
      backgroundColor: color('surface'),
      borderColor: color('line'),
      textStyle: { color: color('text'), fontSize },
    },
  }
}
