/** The groups and keys of the settings that shape the guide, with what holds where the tenant has set nothing. */
export const SETTING_GROUPS = ['dispatch', 'app', 'order']

export const defaultSettings = {
  /** 0 for none: then the guide's own stands. */
  'default-slump': 0,
  /** Days from today to the first that can be booked. */
  'app-cs-create-non-pump-order-limit-time': 1,
  'app-cs-create-pump-order-limit-time': 2,
  'app-order-show-tag-if-arrearage': false,
  /** See `inScope`. */
  'order-strengthno-select-scope': 2,
  'order-characteristic-select-scope': 2,
  'order-required-prop': ['contactName', 'contactMobileNo'],
  'order-fixed-pump-required-prop': ['pumpHeight', 'pumpLength'],
  'order-truck-pump-required-prop': ['pumpArm'],
  'order-self-fixed-pump-required-prop': ['pumpHeight', 'pumpLength'],
  'order-self-truck-pump-required-prop': ['pumpArm'],
}

export type GuideSettings = typeof defaultSettings
