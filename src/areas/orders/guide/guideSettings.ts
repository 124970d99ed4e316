/** Groups of the plant's settings that the guide uses. `defaultSettings` has their keys and default values. */
export const SETTING_GROUPS = ['dispatch', 'app', 'order']

export const defaultSettings = {
  /** 0 means "not set": the guide then uses its own default. */
  'default-slump': 0,
  /** First day that customers can book, in days from today. Salesmen have a fixed limit. */
  'app-cs-create-non-pump-order-limit-time': 1,
  'app-cs-create-pump-order-limit-time': 2,
  'app-order-show-tag-if-arrearage': false,
  /** See `filterByScope`. */
  'order-strengthno-select-scope': 2,
  'order-characteristic-select-scope': 2,
  'order-required-prop': ['contactName', 'contactMobileNo'],
  'order-fixed-pump-required-prop': ['pumpHeight', 'pumpLength'],
  'order-truck-pump-required-prop': ['pumpArm'],
  'order-self-fixed-pump-required-prop': ['pumpHeight', 'pumpLength'],
  'order-self-truck-pump-required-prop': ['pumpArm'],
}

export type GuideSettings = typeof defaultSettings
