import type { PurchaseDemandState, WarehouseReceiptState } from '@/config/vocabulary/audits'
import type { World } from '../world'
import { HOME_PLANT } from './tenants'

const HOUR = 3_600_000

const applicants = [
  ['机修班', '沈建军'],
  ['试验室', '钱文博'],
  ['生产部', '高志明'],
  ['车队', '郑伟民'],
  ['泵送部', '吴永刚'],
] as const

const parts = [
  ['FL0103', '搅拌机衬板', 'JS3000', '设备配件', '块', 24],
  ['FL0117', '皮带托辊', 'φ89×315', '设备配件', '只', 12],
  ['FL0204', '聚氨酯刮板', '1000×80mm', '设备配件', '米', 6],
  ['FL0231', '液压油', 'L-HM46', '油料', '桶', 4],
  ['FL0309', '试模', '150×150×150mm', '试验耗材', '组', 30],
  ['FL0312', '防尘滤袋', 'φ130×2000', '环保耗材', '条', 48],
] as const

const reasons = ['磨损超限，需更换', '库存不足', '月度保养使用', '']

const demandStates: readonly PurchaseDemandState[] = [
  'wmps_in_the_application',
  'wmps_in_the_application',
  'wmps_pass',
  'wmps_in_the_application',
  'wmps_not_pass',
  'wmps_in_the_purchase',
]

/**
 * Seeds requests to buy material, to take it from the warehouse and to return it. About half still wait for approval.
 */
export function seedAudits(world: World): void {
  const now = world.clock.now().getTime()
  for (let age = 27; age >= 0; age -= 1) {
    const [departmentName, person] = pick(applicants, age)
    const time = now - HOUR * (1 + age * 7)
    const remark = pick(reasons, age)
    const application = { tid: HOME_PLANT, departmentName, remark }
    const lines = [pick(parts, age), pick(parts, age + 2), pick(parts, age + 3)].slice(0, 1 + (age % 3))

    const demandState = pick(demandStates, age)
    const isReviewed = demandState !== 'wmps_in_the_application'
    world.purchaseDemands.add({
      ...application,
      sid: world.purchaseDemands.newID(),
      requestNo: numberOf('CG', age),
      requestTime: time,
      updateTime: isReviewed ? time + 2 * HOUR : time,
      applicationUserName: person,
      state: demandState,
      ...(isReviewed && { reviewTime: time + 2 * HOUR, reviewerUserName: '杨志强' }),
      materialList: lines.map(([materialCode, materialName, , , calUnitName, quantity], line) => ({
        sid: `line${line + 1}`,
        materialCode,
        materialName,
        calUnitName,
        quantity,
        remark,
      })),
    })
    if (age % 2) continue

    const receipt = (state: WarehouseReceiptState) => ({
      ...application,
      state,
      ...(state !== 'wuabs_stay_audit' && {
        auditUserName: '何秀英',
        auditTime: time + HOUR,
        auditRemark: state === 'wuabs_audit_failed' ? '请先领用库存旧件' : '',
      }),
      materialList: lines.map(
        ([materialCode, materialName, materialSpecification, materialTypeName, calUnitName, quantity], line) => ({
          sid: `line${line + 1}`,
          materialCode,
          materialName,
          materialSpecification,
          materialTypeName,
          calUnitName,
          useNumber: Math.ceil(quantity / 4),
        }),
      ),
    })
    world.usageReceipts.add({
      ...receipt(pick(['wuabs_stay_audit', 'wuabs_stay_grant', 'wuabs_stay_audit', 'wuabs_audit_failed'], age / 2)),
      sid: world.usageReceipts.newID(),
      materialUseNum: numberOf('LY', age),
      useTime: time,
      usePeopleName: person,
    })
    world.backReceipts.add({
      ...receipt(pick(['wuabs_stay_audit', 'wuabs_stay_back', 'wuabs_back', 'wuabs_stay_audit'], age / 2)),
      sid: world.backReceipts.newID(),
      useNum: numberOf('LY', age),
      backNum: numberOf('LT', age),
      backTime: time,
      backPeopleName: person,
    })
  }
}

function numberOf(kind: string, age: number): string {
  return `${kind}${String(1028 - age)}`
}

function pick<T>(values: readonly [T, ...T[]] | readonly T[], index: number): T {
  return values[index % values.length] as T
}
