import { getDriverFields } from '../logic/cars'
import { approve, arrange, createOrder, startSupply } from '../logic/orders'
import { createTempProject } from '../logic/projects'
import { releaseRecipes } from '../logic/recipes'
import { advanceWaybill, sendTruck } from '../logic/waybills'
import type { LonLat } from '../plantTypes'
import type { World } from '../world'
import { carFields } from './fleet'
import { createBooking } from './orders'
import { addPerson, demoUser } from './projects'
import { SECOND_PLANT } from './tenants'

const MINUTE = 60_000
const drivers = ['洪建军', '莫国强', '叶小明', '方永康', '倪志刚', '盛海平', '包立群', '柴文龙']
const sites: [name: string, customer: string, address: string, center: LonLat][] = [
  ['江南世纪大厦', '钱塘住宅建筑公司', '滨江区江南大道588号', [120.2109, 30.2012]],
  ['浦沿社区服务中心', '越州市政工程有限公司', '滨江区浦沿路120号', [120.1622, 30.1889]],
]

/**
 * Seeds a smaller second plant with two long pours. Each truck is one stage ahead of the previous one. The last truck
 * has no waybill.
 */
export function seedSecondPlant(world: World): void {
  const dispatcher = demoUser(world, 'severalPlants')
  if (!dispatcher) return
  const mixingLineIDs = world.mixingLines.rows.filter(({ tid }) => tid === SECOND_PLANT).map(({ mixerID }) => mixerID)
  const manager = addPerson(world, '樊志远', '13500020001', '施工端', [])
  manager.tids = [SECOND_PLANT]
  const { id: contactID, name: contactName, mobileNo: contactMobileNo } = manager
  const orders = sites.map(([projectName, customerName, address, center], index) => {
    const project = createTempProject(world, SECOND_PLANT, dispatcher, {
      projectName,
      customerName,
      distance: 6 + index,
    })
    Object.assign(project, {
      address,
      geoFence: { type: 'circle', center, radius: 200 },
      constructionManager: [{ name: contactName, mobileNo: contactMobileNo, contactID }],
    })
    const order = createOrder(world, dispatcher, {
      ...createBooking(world, index, -2),
      contractID: project.contractID,
      contactName,
      contactMobileNo,
      pourWay: 'ptpw_self_dump',
      prdTaskPump: [],
      estimatedVolume: 600,
      targetVolume: 40,
    })
    approve(world, order, {})
    arrange(world, order, {
      arrangeTime: order.estimatedTime,
      arrangeCA: 600,
      arrangeCPH: 40,
      mixers: mixingLineIDs,
    })
    releaseRecipes(world, order)
    world.clock.runAt(world.clock.now().getTime() - 120 * MINUTE, () => startSupply(world, order, {}))
    return order
  })

  const now = world.clock.now().getTime()
  drivers.forEach((name, index) => {
    const driver = addPerson(world, name, `1370005${String(index + 1).padStart(4, '0')}`, '司机端', ['driver-login'])
    driver.tids = [SECOND_PLANT]
    const car = world.cars.add({
      // The home plant's cars have lower indexes, and the index determines the plate number.
      ...carFields(world, 60 + index, 'scsp_mixer'),
      carID: world.cars.newID(),
      tid: SECOND_PLANT,
      code: `Q${index + 1}`,
      state: 'scst_in',
      capacityNominal: 12,
      driverIDs: driver.id,
      ...getDriverFields(driver),
    })
    const order = orders[index % orders.length]
    if (!order || index === drivers.length - 1) return
    const sentAt = now - (index + 1) * 8 * MINUTE
    const waybill = world.clock.runAt(sentAt, () => sendTruck(world, order, car, 12))
    for (let stage = 1; stage <= index; stage += 1)
      world.clock.runAt(sentAt + stage * 8 * MINUTE, () => advanceWaybill(world, waybill))
  })
}
