import { shallowReactive } from 'vue'

/** Icons of the login page and the bars around it. */
export const loginIcons = {
  arrow_back: 'M20 12H4m7-7-7 7 7 7',
  clear: 'M6 6l12 12M18 6 6 18',
  expand_more: 'M5 9l7 7 7-7',
} as const

/** The icons loaded so far. The others are added with the rest of the app. */
export const loadedIcons = shallowReactive<Record<string, string>>({ ...loginIcons })
