import { demoMobileNo } from '../../accounts'
import { MATERIAL_RECEIPT_STATE_NAMES, type MaterialReceiptState } from '@/config/vocabulary/materialReceipts'
import type { LonLat } from '../plantTypes'
import type { World } from '../world'
import { HOME_PLANT } from './tenants'

const HOUR = 3_600_000

/** Raw materials that the plant buys, with their stores and suppliers. */
export const materials = [
  { sid: 'material1', name: 'P.O 42.5水泥', species: '水泥', store: '1#水泥仓', supplier: '云石建材供应站' },
  { sid: 'material2', name: '中砂', species: '砂', store: '砂场A区', supplier: '富阳砂石码头' },
  { sid: 'material3', name: '5-25mm碎石', species: '石', store: '石场B区', supplier: '诸暨石料厂' },
  { sid: 'material4', name: 'Ⅱ级粉煤灰', species: '粉煤灰', store: '粉煤灰仓', supplier: '云石建材供应站' },
] as const

/** Location of all suppliers. One is enough, because they lie in the same direction. */
export const SUPPLIERS_POSITION: LonLat = [119.9712, 30.0105]

export const materialTrucks = [
  { sid: 'truck1', plateNumber: '浙A3K581', driverName: '赵根生', driverMobile: demoMobileNo('materialDriver') },
  { sid: 'truck2', plateNumber: '浙A7P206', driverName: '胡水林', driverMobile: '13600000002' },
  { sid: 'truck3', plateNumber: '浙D9R330', driverName: '俞大庆', driverMobile: '13600000003' },
  { sid: 'truck4', plateNumber: '浙D2T719', driverName: '傅国良', driverMobile: '13600000004' },
] as const

/** Deliveries in progress, and how many hours ago they left. */
const openDeliveries: readonly (readonly [state: MaterialReceiptState, hoursAgo: number])[] = [
  ['mrs_transportation', 0.3],
  ['mrs_waiting', 1.1],
  ['mrs_unloading', 1.3],
  ['mrs_back', 1.8],
]

/** Seeds deliveries. Each truck has one in progress and has completed others. */
export function seedReceipts(world: World): void {
  // The latest delivery has the age 0.
  for (let age = 48; age >= 0; age -= 1) {
    const truckIndex = age % materialTrucks.length
    const [state, hoursAgo] = openDeliveries[age] ?? [age === 20 ? 'mrs_not_pass' : 'mrs_completed', 0.3 + age * 4]
    const truck = materialTrucks[truckIndex]
    const material = materials[(age + Math.floor(age / 4)) % materials.length]
    if (truck && material) addReceipt(world, truck, material, state, age, hoursAgo)
  }
}

function addReceipt(
  world: World,
  { plateNumber, driverName, driverMobile }: (typeof materialTrucks)[number],
  material: (typeof materials)[number],
  state: MaterialReceiptState,
  age: number,
  hoursAgo: number,
): void {
  const deliveryTime = world.clock.now().getTime() - HOUR * hoursAgo
  const netWeight = 30_000 + ((age * 370) % 5000)
  const isWeighed = ['mrs_unloading', 'mrs_back', 'mrs_completed'].includes(state)
  const isEmptied = ['mrs_back', 'mrs_completed'].includes(state)
  const sid = world.receipts.newID()
  world.receipts.add({
    sid,
    tid: HOME_PLANT,
    receipt: '',
    batchNumber: `PC${sid.slice(-4)}`,
    deliveryNo: `FH${sid.slice(-4)}`,
    customer: '湘湖混凝土有限公司',
    supplierName: material.supplier,
    materialName: material.name,
    materialSpeciesContent: material.species,
    inventoryName: material.store,
    driverName,
    driverMobile,
    plateNumber,
    grossWeight: netWeight + 15_000,
    tareWeight: 15_000,
    netWeight,
    // The plant's weighbridge measures slightly different weights than the supplier's.
    mixerGrossWeight: isWeighed ? netWeight + 14_960 : 0,
    mixerTareWeight: isEmptied ? 15_020 : 0,
    mixerNetWeight: isEmptied ? netWeight - 60 : 0,
    state,
    stateContent: MATERIAL_RECEIPT_STATE_NAMES[state],
    remark: state === 'mrs_not_pass' ? '磅单照片不清晰' : '',
    isWarehousing: false,
    createTime: deliveryTime,
    deliveryTime,
    estimatedArrivalTime: deliveryTime + HOUR,
    updateTime: state === 'mrs_completed' ? deliveryTime + 2 * HOUR : world.clock.now().getTime(),
    distance: 38,
  })
}
