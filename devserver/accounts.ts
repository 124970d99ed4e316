/** Password of all demonstration accounts. It works on the local server only. */
export const DEMO_PASSWORD = 'mixora-demo'

/** Unlocks a demo account that has been locked after wrong passwords. */
export const DEMO_UNLOCK_CODE = '2468'

interface DemoAccount {
  /** Name of the role group that the account opens with, or what is special about the account. */
  role: string
  title: string
  mobileNo: string
  password: string
}

const roleTitles = [
  ['boss', 'BOSS端'],
  ['senior', '高管端'],
  ['scheduler', '调度端'],
  ['customer', '施工端'],
  ['sale', '业务端'],
  ['fleet', '车队端'],
  ['driver', '司机端'],
  ['pump', '泵送端'],
  ['pipe', '接管端'],
  ['material', '材料端'],
  ['materialDriver', '材料司机端'],
  ['lab', '试验端'],
  ['dwn', '交易端'],
  ['equipment', '设备端'],
  ['finance', '财务端'],
  ['purchase', '采购端'],
  ['zel', 'Velqor'],
  ['rwbConcrete', '商砼端'],
  ['rwbSite', '工地端'],
  ['rwbTransport', '运输端'],
  ['rwbDians', '砂石端'],
  ['severalPlants', '调度端, 多个搅拌站'],
  ['noPlant', '未加入搅拌站'],
  ['noRights', '无权限'],
  ['driverAndCustomer', '司机端 + 施工端'],
  ['groupBoss', 'BOSS端, 集团'],
] as const

export type DemoRole = (typeof roleTitles)[number][0]

export const DEMO_ACCOUNTS: (DemoAccount & { role: DemoRole })[] = roleTitles.map(([role, title], index) => ({
  role,
  title,
  mobileNo: `138000000${String(index + 1).padStart(2, '0')}`,
  password: DEMO_PASSWORD,
}))

export function demoMobileNo(role: DemoRole): string {
  return DEMO_ACCOUNTS.find((account) => account.role === role)?.mobileNo ?? ''
}
