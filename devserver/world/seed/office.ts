import type { AuxiliaryBill } from '../plantTypes'
import type { User } from '../types'
import type { World } from '../world'
import { requestAlteration, resolveAlteration } from '../logic/alterations'
import { createPlan } from '../logic/batchPlans'
import { demoUser } from './projects'
import { HOME_PLANT } from './tenants'

/** Seeds the office's records other than orders and waybills. */
export function seedOffice(world: World): void {
  seedAuxiliaryBills(world)
  seedSaleOrders(world)
  seedStock(world)
  seedPumpCodes(world)
  const salesman = demoUser(world, 'sale')
  const project = world.projects.rows[4]
  if (!salesman || !project) return
  seedAlterations(world, salesman)
  createPlan(world, salesman, {
    prdTask: {
      contractID: project.contractID,
      constructionSite: '筏板分段浇筑',
      strengthNo: 'C30',
      pourWay: 'ptpw_self_dump',
      estimatedVolume: 60,
      targetVolume: 30,
    },
    beginTime: world.clock.day(3),
    endTime: world.clock.day(9),
    etCustomerBegin: world.clock.day(3, 6),
    etCustomerEnd: world.clock.day(3, 12),
    frequency: 2,
  })
}

/** Seeds change requests: one granted, one refused, one expired, and one that is still open. */
function seedAlterations(world: World, salesman: User): void {
  const order = world.orders.rows.find(({ state }) => state === 'pts_proportioning')
  const dispatcher = demoUser(world, 'scheduler')
  if (!order) return
  const decisions = [
    { processResult: 1, processRemark: '' },
    { processResult: 0, processRemark: '车辆不足' },
    { processResult: 0, processRemark: '失效' },
    undefined,
  ]
  decisions.forEach((decision, index) => {
    const changes = JSON.stringify({ ca: 60 + index * 10, ecph: 30 })
    const alteration = requestAlteration(world, salesman, order, { changes, remark: '现场方量调整' })
    if (decision && dispatcher) resolveAlteration(world, dispatcher, alteration, decision)
  })
}

/** Gives each pump car its QR code. */
function seedPumpCodes(world: World): void {
  for (const { carID, species } of world.cars.rows) {
    if (species === 'scsp_mixer') continue
    const quickResponseCodeID = world.qrCodes.newID()
    world.qrCodes.add({ quickResponseCodeID, relationResourceId: carID, relationResourceType: 'sys_car' })
  }
}

const billTypes = ['现场清洗泵管', '转运砂浆', '洗车', '送试块']

/**
 * Seeds auxiliary tasks: four for the demo driver who is also a customer, and two pages for the other demo driver. The
 * newest ones include every state.
 */
function seedAuxiliaryBills(world: World): void {
  const newestStates: AuxiliaryBill['state'][] = ['pas_cancelled', 'pas_done', 'pas_executing', 'pas_new']
  for (let index = 0; index < 24; index += 1) {
    const driver = demoUser(world, index < 4 ? 'driverAndCustomer' : 'driver')
    const car = world.cars.rows.find(({ driverID }) => driverID === driver?.id)
    const order = index % 4 === 2 ? undefined : world.orders.rows[world.orders.rows.length - 1 - index]
    const auxiliaryID = world.auxiliaryBills.newID()
    const createTime = world.clock.text(-(24 - index) * 5 * 3_600_000)
    world.auxiliaryBills.add({
      auxiliaryID,
      auxiliaryNo: `FZ${auxiliaryID.slice(-4)}`,
      tid: HOME_PLANT,
      typeName: billTypes[index % billTypes.length] ?? '',
      state: newestStates[index - 20] ?? 'pas_done',
      taskID: order?.taskID ?? '',
      taskNo: order?.taskNo ?? '',
      projectName: order?.projectName ?? '',
      tripTimes: 1 + (index % 3),
      remark: index % 3 === 0 ? '完成后通知调度' : '',
      driverID: driver?.id ?? '',
      driverName: driver?.name,
      driverMobileNo: driver?.mobileNo,
      mixingCarID: car?.carID,
      mixingCarNo: car?.code,
      mixingCarPlateNumber: car?.plateNumber,
      direction: '',
      createTime,
      updateTime: createTime,
    })
  }
}

function seedSaleOrders(world: World): void {
  for (let index = 0; index < 22; index += 1) {
    const id = world.saleOrders.newID()
    const lines = [1, 2].map((line) => {
      const [price, quantity] = [380 + line * 20, 40 + index * 5]
      const isDone = index % 3 === 1
      return {
        id: `${id}-${line}`,
        product_id: `C${20 + line * 10}`,
        unit_price: price,
        expect_qty: quantity,
        expect_amount: price * quantity,
        act_qty: isDone ? quantity : 0,
        act_amount: isDone ? price * quantity : 0,
        carInfo: isDone ? [createWeighing(world, id, line)] : [],
      }
    })
    const sum = (field: 'expect_amount' | 'act_amount'): number => lines.reduce((total, line) => total + line[field], 0)
    world.saleOrders.add({
      id,
      tid: HOME_PLANT,
      order_number: `XS${id.slice(-4)}`,
      customer_name: world.customers.rows[index % 4]?.name ?? '',
      creator_name: demoUser(world, 'dwn')?.name ?? '',
      expect_amount: sum('expect_amount'),
      act_amount: sum('act_amount'),
      pay_amount: index % 2 ? sum('act_amount') : 0,
      status: (['1', '2', '3'] as const)[index % 3] ?? '1',
      lines,
    })
  }
}

function createWeighing(world: World, id: string, line: number): object {
  const car = world.cars.rows[line]
  return {
    order_dtl_number: `${id}-${line}-1`,
    car_number: car?.plateNumber,
    driver: car?.onDutyDriverName,
    weight_in: 14_000,
    time_in: world.clock.day(-1, 9 + line),
  }
}

const stock = [
  ['水泥仓', '水泥', 180_000, 240_000],
  ['粉煤灰仓', '粉煤灰', 18_000, 120_000],
  ['中砂仓', '砂', 96_000, 150_000],
  ['碎石仓', '石', 148_000, 150_000],
] as const

/** Seeds silos for each mixing line and shared ones. In each group, one silo is nearly empty and one is nearly full. */
function seedStock(world: World): void {
  const lines = world.mixingLines.rows.filter(({ tid }) => tid === HOME_PLANT)
  for (const { mixerID, code } of [...lines, { mixerID: '', code: '公用' }]) {
    stock.forEach(([name, materialTypeName, presentQuantity, maxQuantity], index) =>
      world.stock.add({
        inventoryID: world.stock.newID(),
        tid: HOME_PLANT,
        mixerID,
        code: `${code}-${index + 1}`,
        name: `${code}${name}`,
        sysMaterial: { materialTypeName },
        presentQuantity,
        maxQuantity,
        maxQuantityWarning: maxQuantity * 0.95,
        minQuantityWarning: maxQuantity * 0.2,
        state: 'mis_enabled',
      }),
    )
  }
}
