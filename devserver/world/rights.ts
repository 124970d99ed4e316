import type { DemoRole } from '../accounts'

/** Rights of each demonstration role; the login right of its role group comes first. */
export const RIGHTS: Readonly<Record<DemoRole, readonly string[]>> = {
  boss: boss(),
  groupBoss: [...boss(), ...['SALE', 'PROD', 'QUALITY'].map((menu) => `BOSS_APP_MENU_${menu}_GROUP`)],
  senior: group(
    'senior_manager-login',
    [
      'order',
      'dispatch',
      'vehicle-state',
      'vehicle-position',
      'deliver',
      'vehicle-trip',
      'remain-return',
      'stock',
      'accumulate',
      'interrupt',
      ...audits(),
    ],
    ['salesman-login.approve-order', 'salesman-login.unapprove-order'],
  ),
  scheduler: scheduler(),
  customer: customer(),
  sale: group('salesman-login', ['add-order', 'approve-order', 'unapprove-order', 'manage', 'create-temp-contract']),
  fleet: group(
    'fleet-login',
    ['vehicle-state', 'vehicle-position', 'vehicle-trip', ...audits()],
    ['driver-login.waybill-report'],
  ),
  driver: driver(),
  pump: group('pump-login', [
    'pump-order-list',
    'pump-waybill-list',
    'pump-task-list',
    'pump-manage',
    'task-report',
    ...audits(),
  ]),
  pipe: group('pipe-login', ['homepage', 'pipe-order-list', 'manage', 'task-report', ...audits()]),
  material: group('material-login', ['order', 'stock', 'material-receipt-list', ...audits()]),
  materialDriver: group('material-driver-login'),
  lab: group(
    'laboratory-login',
    ['proportion-schedule', 'opening-appraisal', ...audits()],
    ['STONE_PIC_CHECK', 'STONE_PIC_BATCH_FIND'],
  ),
  dwn: group('dwn_app_login', [], ['DWN_APP_MENU_SALE_ORDER']),
  equipment: group('equipment-login', [
    'repair-manage',
    'repair-apply',
    'repair-service',
    'repair-check',
    'repair-service-manage',
    ...audits(),
  ]),
  finance: group('finance-login', audits()),
  purchase: group('purchase-login', audits()),
  zel: group('zel-login', [], ['STONE_PIC_CHECK', 'STONE_PIC_BATCH_FIND']),
  rwbConcrete: group('rwb-concrete-login'),
  rwbSite: group('rwb-site-login'),
  rwbTransport: group('rwb-transport-login'),
  rwbDians: group('rwb-dians-login'),
  severalPlants: scheduler(),
  noPlant: [],
  noRights: [],
  driverAndCustomer: [...driver(), ...customer()],
}

function boss(): string[] {
  return [
    'boss_app_login',
    ...['SALE', 'PROD', 'QUALITY', 'PURCHASE', 'RISK', 'FINANCE_TOTAL', 'PRICE_INFO', 'HR'].map(
      (menu) => `BOSS_APP_MENU_${menu}`,
    ),
  ]
}

function scheduler(): string[] {
  return group(
    'dispatcher-login',
    [
      'order',
      'dispatch',
      'production-plan',
      'vehicle-state',
      'vehicle-position',
      'deliver',
      'vehicle-trip',
      'remain-return',
      'task-plan',
      'pump-manage',
      ...audits(),
    ],
    ['salesman-login.approve-order', 'salesman-login.unapprove-order'],
  )
}

function customer(): string[] {
  return group('construction-login', [
    'waybill',
    'add-order',
    'order-report',
    'goto-waybill-pdf',
    // The servers misspell "pdf".
    'goto-proportion-pfd',
  ])
}

function driver(): string[] {
  return group('driver-login', ['waybill-report', 'auxiliary-report'])
}

function audits(): string[] {
  return ['purchase-audit', 'warehouse-use-receipt-audit', 'warehouse-back-receipt-audit']
}

function group(login: string, subRights: string[] = [], others: string[] = []): string[] {
  return [login, ...subRights.map((right) => `${login}.${right}`), ...others]
}
