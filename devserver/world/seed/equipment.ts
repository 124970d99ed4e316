import { REPAIR_CAUSE_NAMES, type RepairCause, type RepairState } from '@/config/vocabulary/repairs'
import type { World } from '../world'
import { addPerson, demoUser } from './projects'
import { HOME_PLANT } from './tenants'

const HOUR = 3_600_000

/** Two devices have the same name and differ only in their number. */
const devices = [
  '1#搅拌主机',
  '2#搅拌主机',
  '3#搅拌主机',
  '斜皮带输送机',
  '斜皮带输送机',
  '平皮带输送机',
  '水泥螺旋机',
  '外加剂泵',
  '空压机',
  '地磅',
  '砂石分离机',
  '装载机',
]

const defects = [
  ['减速机', '运行时有异响，油温偏高'],
  ['托辊', '第三组托辊卡死，皮带跑偏'],
  ['轴承', '润滑不足，启动困难'],
  ['电控柜', ''],
  ['卸料门', '关门不到位，漏浆'],
  ['传感器', '读数漂移，空载不归零'],
  ['气缸', '漏气，动作迟缓'],
] as const

/** States of the newest repairs, the newest last. */
const newestStates: RepairState[] = [
  'edms_acceptance_not_pass',
  'edms_maintained',
  'edms_maintaining',
  'edms_waiting_maintain',
  'edms_maintained',
  'edms_waiting_maintain',
  'edms_waiting_maintain',
]
const COUNT = 27

/** Seeds devices, repairs and patrols. The demo account 设备端 takes part in all repairs. */
export function seedEquipment(world: World): void {
  const equipmentManager = demoUser(world, 'equipment')
  if (!equipmentManager) return
  // Two of the fitters have the same name, too.
  const fitters = ['丁卫东', '王建国', '王建国'].map((name, index) =>
    addPerson(world, name, `1360001${String(1001 + index * 1111)}`, '设备端', []),
  )
  devices.forEach((deviceName, index) =>
    world.devices.add({
      sid: world.devices.newID(),
      tid: HOME_PLANT,
      deviceName,
      deviceNo: `SB${String(index + 1).padStart(3, '0')}`,
    }),
  )
  // Trucks can be repaired, too.
  for (const { tid, species, code, plateNumber } of world.cars.rows) {
    const deviceName = species === 'scsp_mixer' ? `${code}号搅拌车` : code
    if (tid === HOME_PLANT)
      world.devices.add({ sid: world.devices.newID(), tid, deviceName, deviceNo: plateNumber ?? code })
  }

  const causes = Object.keys(REPAIR_CAUSE_NAMES) as RepairCause[]
  for (let index = 0; index < COUNT; index += 1) {
    const age = (COUNT - index) * 7 * HOUR
    const state = newestStates[index - COUNT + newestStates.length] ?? 'edms_acceptance_pass'
    const isUnassigned = index > COUNT - 3
    const isStarted = state !== 'edms_waiting_maintain'
    const isDone = isStarted && state !== 'edms_maintaining'
    const isAudited = state.startsWith('edms_acceptance')
    const [maintainPart, remark] = defects[index % defects.length] ?? defects[0]
    const fitter = fitters[index % fitters.length] ?? equipmentManager
    world.repairs.add({
      sid: world.repairs.newID(),
      tid: HOME_PLANT,
      deviceMaintainNo: `SX${String(2601 + index)}`,
      deviceSid: world.devices.rows[(index * 5) % devices.length]?.sid ?? '',
      maintainUser: index % 4 === 3 ? fitter.id : equipmentManager.id,
      maintainPart,
      remark,
      state,
      maintainType: causes[index % causes.length] ?? 'edmmt_other',
      serviceUser: isUnassigned ? null : index % 3 === 2 ? fitter.id : equipmentManager.id,
      auditUser: isUnassigned ? null : equipmentManager.id,
      createTime: world.clock.text(-age),
      ...(isStarted && { maintainTime: world.clock.text(HOUR - age) }),
      ...(isDone && {
        serviceEndTime: world.clock.text(4.5 * HOUR - age),
        repairTime: 3.5,
        serviceRemark: '更换磨损件后试机正常',
      }),
      ...(isAudited && { auditRemark: state === 'edms_acceptance_pass' ? '验收通过' : '负载时仍有异响' }),
    })
  }
  seedPatrols(world)
}

function seedPatrols(world: World): void {
  const createTime = world.clock.day(-3, 8)
  for (const name of ['搅拌楼日常巡检', '料仓与输送巡检']) {
    world.patrolProjects.add({ sid: world.patrolProjects.newID(), tid: HOME_PLANT, name, createTime })
  }
  for (const name of devices) {
    world.patrolTasks.add({ sid: world.patrolTasks.newID(), tid: HOME_PLANT, name: `${name}点检`, createTime })
  }
}
