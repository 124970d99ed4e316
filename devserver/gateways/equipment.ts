import { REPAIR_CAUSE_NAMES, REPAIR_STATE_NAMES } from '@/config/vocabulary/repairs'
import type { RepairTask } from '@/store/records/repair'
import { matches, type Fields } from '../query'
import { GatewayError, text, type Route, type SignedInCall } from '../route'
import type { Repair } from '../world/plantTypes'
import type { World } from '../world/world'
import { requireRecord, getPlantRecords } from './plantRecords'
import { pageOf, pqeService } from './pqe'
import { list, transition, now } from './recordRoutes'
import { repairUserID } from './users'

const HOUR = 3_600_000

/** The plant's devices, their repairs and the patrols. */
export const equipment: Route[] = [
  pqeService('PQE_QUERY_MAINTAIN_LIST_URL', (call) => {
    const { data, total } = pageOf(filterRepairs(call).reverse(), call.body)
    return { data: data.map((repair) => toRepairTask(call.world, repair)), total }
  }),
  list('PQE_QUERY_DEVICE_LIST_URL', 'devices'),
  pqeService('PQE_CREATE_MAINTAIN_URL', (call) => {
    const { world, session, user, body } = call
    const deviceMaintainNo = text(body.deviceMaintainNo)
    const isTaken = getPlantRecords(call, world.repairs).some((repair) => repair.deviceMaintainNo === deviceMaintainNo)
    if (!deviceMaintainNo || isTaken) throw new GatewayError('送修单号重复')
    world.repairs.add({
      sid: world.repairs.newID(),
      tid: session.tid,
      deviceMaintainNo,
      ...readRepairRequest(call),
      maintainUser: user.id,
      serviceUser: null,
      auditUser: null,
      state: 'edms_waiting_maintain',
      createTime: now(call),
    })
    return undefined
  }),
  transition('PQE_MODIFY_MAINTAIN_URL', 'repairs', {
    from: ['edms_waiting_maintain'],
    to: 'edms_waiting_maintain',
    set: (call) => ({
      ...readRepairRequest(call),
      serviceUser: readUserID(call, 'serviceUserId'),
      auditUser: readUserID(call, 'auditUserId'),
    }),
  }),
  transition('PQE_DELETE_MAINTAIN_URL', 'repairs', ({ world }, repair) => {
    if (repair.state !== 'edms_waiting_maintain') throw new GatewayError(WRONG_STATE)
    world.repairs.remove(repair)
  }),
  transition('PQE_SERVICE_USER_START_URL', 'repairs', {
    from: ['edms_waiting_maintain', 'edms_acceptance_not_pass'],
    to: 'edms_maintaining',
    isAllowed: ({ serviceUser }, { user, body }) =>
      serviceUser === user.id && body.serviceUserSid === repairUserID(user.id),
    set: (call) => ({ maintainTime: now(call) }),
  }),
  transition('PQE_SERVICE_USER_END_URL', 'repairs', {
    from: ['edms_maintaining'],
    to: 'edms_maintained',
    isAllowed: ({ serviceUser }, { user, body }) => serviceUser === user.id && body.serviceUserMobile === user.mobileNo,
    set: (call, { maintainTime = '' }) => ({
      serviceEndTime: now(call),
      repairTime: Number(((call.world.clock.now().getTime() - Date.parse(maintainTime)) / HOUR).toFixed(1)),
      serviceRemark: text(call.body.serviceRemark),
    }),
  }),
  transition('PQE_AUDIT_USER_URL', 'repairs', ({ body, user }, repair) => {
    if (repair.auditUser !== user.id || body.auditUserSid !== repairUserID(user.id))
      throw new GatewayError('access denied')
    if (repair.state !== 'edms_maintained') throw new GatewayError(WRONG_STATE)
    const state = body.state === 'edms_acceptance_pass' ? body.state : 'edms_acceptance_not_pass'
    Object.assign(repair, { state, auditRemark: text(body.auditRemark) })
  }),

  list('PQE_QUERY_PATROL_PROJECT_LIST_URL', 'patrolProjects'),
  list('PQE_QUERY_PATROL_TASK_LIST_URL', 'patrolTasks'),
]

const WRONG_STATE = '送修单当前状态不允许该操作'

function filterRepairs(call: SignedInCall): Repair[] {
  const { deviceMaintainNo, stateList, isArrange, maintainTypeList, startDate, endDate, ...userIDs } = call.body
  const filter: Fields = {
    ...(stateList ? { state: stateList } : {}),
    ...(maintainTypeList ? { maintainType: maintainTypeList } : {}),
    'createTime@BETWEEN': [startDate, endDate],
  }
  const roleFilters = Object.entries({
    maintainUser: userIDs.maintainUserId,
    serviceUser: userIDs.serviceUserId,
    auditUser: userIDs.auditUserId,
  }).filter(([, id]) => id)
  if (roleFilters.some(([, id]) => id !== repairUserID(call.user.id))) throw new GatewayError('无权访问当前用户')
  // `isArrange` filters only the waiting repairs: '2' keeps those with assigned people, '1' those without. Repairs in
  // other states are not affected.
  return getPlantRecords(call, call.world.repairs).filter(
    (repair) =>
      repair.deviceMaintainNo.includes(text(deviceMaintainNo)) &&
      matches(repair, { ...filter, ...Object.fromEntries(roleFilters.map(([role]) => [role, call.user.id])) }) &&
      (!isArrange || repair.state !== 'edms_waiting_maintain' || isAssigned(repair) === (isArrange === '2')),
  )
}

function isAssigned({ serviceUser, auditUser }: Repair): boolean {
  return Boolean(serviceUser && auditUser)
}

function toRepairTask(world: World, repair: Repair): RepairTask {
  const device = world.devices.find(repair.deviceSid)
  const nameOf = (id: string | null): string => world.users.find(id)?.name ?? ''
  return {
    ...repair,
    serviceUser: repair.serviceUser ? repairUserID(repair.serviceUser) : undefined,
    auditUser: repair.auditUser ? repairUserID(repair.auditUser) : undefined,
    deviceNo: device?.deviceNo,
    deviceName: device?.deviceName,
    maintainUserName: nameOf(repair.maintainUser),
    maintainTypeName: REPAIR_CAUSE_NAMES[repair.maintainType],
    serviceUserName: nameOf(repair.serviceUser),
    auditUserName: nameOf(repair.auditUser),
    stateName: REPAIR_STATE_NAMES[repair.state],
  }
}

type RepairRequest = Pick<Repair, 'deviceSid' | 'maintainType' | 'maintainPart' | 'remark'>

function readRepairRequest(call: SignedInCall): RepairRequest {
  const { body, world } = call
  const { sid: deviceSid } = requireRecord(call, world.devices, { id: text(body.deviceSid), refusal: '设备不存在' })
  const maintainType = text(body.maintainType)
  if (!(maintainType in REPAIR_CAUSE_NAMES)) throw new GatewayError('故障类型错误')
  return {
    deviceSid,
    maintainType: maintainType as Repair['maintainType'],
    maintainPart: text(body.maintainPart),
    remark: text(body.remark),
  }
}

function readUserID({ world, body }: SignedInCall, field: string): string | null {
  if (body[field] === null) return null
  const person = world.users.find(body[field])
  if (!person) throw new GatewayError('人员不存在')
  return person.id
}
