import type { World } from '../world'

/** Settings of the plants by group. Most equal the app's defaults. */
const settings: Readonly<Record<string, Readonly<Record<string, unknown>>>> = {
  app: {
    'app-set-vehicle-state': true,
    'app-set-vehicle-standby-driver-inside': false,
    'app-set-vehicle-standby-mixer-inside': false,
    'app-driver-show-waybill-state': '开始运送',
    'app-driver-complete-task-detail-interval': 1800,
    'mixer-back-auto-state': 'scst_suspended',
    'app-pumpman-on-duty-in-site': false,
    'app-waybill-action-unloading-must-scan-qrcode': false,
    'app-waybill-action-sign-must-scan-qrcode': false,
    'app-customer-waybill-show-qrcode': false,
    'app-order-show-tag-if-arrearage': false,
    'app-cs-create-pump-order-limit-time': 2,
    'app-cs-create-non-pump-order-limit-time': 1,
  },
  order: {
    'default-slump': 160,
    // Seconds after midnight. 108,000 is 6:00 on the next day.
    'order-book-duration-time': [
      { name: '全天', value: { start: 21_600, end: 108_000 } },
      { name: '上午', value: { start: 21_600, end: 43_200 } },
      { name: '下午', value: { start: 43_200, end: 64_800 } },
      { name: '晚上', value: { start: 64_800, end: 108_000 } },
    ],
    'order-strengthno-select-scope': 2,
    'order-characteristic-select-scope': 2,
    'order-required-prop': ['contactName', 'contactMobileNo'],
    'order-fixed-pump-required-prop': ['pumpHeight', 'pumpLength'],
    'order-truck-pump-required-prop': ['pumpArm'],
    'order-self-fixed-pump-required-prop': ['pumpHeight', 'pumpLength'],
    'order-self-truck-pump-required-prop': ['pumpArm'],
    'order-pumpschedule-pump-select-scope': 2,
    'pump-detail-for-self-pump': false,
  },
  dispatch: { 'default-report-ca': 1 },
  system: {
    'dispatcher-modify-order-expected-info': false,
    'pump-scheduled-time-notes-phrase': [
      '电话联系',
      '续打',
      ...Array.from({ length: 24 }, (_, hour) => `${String(hour).padStart(2, '0')}:00`),
    ],
    'dry-mortar-enabled': false,
    'wet-pump-water-enabled': false,
  },
  other: { 'material-vehicle-wait-dist': 10_000 },
  default: {
    'order-cancel-reasons': [
      reason('customer', '施工方', [reason('not_ready', '现场未准备好'), reason('plan_changed', '施工计划变更')]),
      reason('producer', '搅拌站', [reason('breakdown', '设备故障'), reason('material', '原料不足')]),
      reason('other', '其他', [reason('weather', '天气原因')]),
    ],
    'order-cancel-schedule-reasons': [reason('plan_changed', '施工计划变更'), reason('trucks', '车辆不足')],
  },
}

export function seedSettings(world: World): void {
  for (const [code, values] of Object.entries(settings)) {
    for (const [key, value] of Object.entries(values)) world.configs.add({ code, key, value: structuredClone(value) })
  }
}

interface Reason {
  value: string
  label: string
  children?: Reason[]
}

function reason(value: string, label: string, children?: Reason[]): Reason {
  return { value, label, ...(children && { children }) }
}
