import { expect, it } from 'vitest'
import type { RepairListMode } from '@/config/vocabulary/repairs'
import type { RepairSearch } from '@/store/modules/equipment'
import type { RepairTask } from '@/store/records/repair'
import { repairFields } from './repairFields'
import { repairQuery, repairState } from './repairList'

const task: RepairTask = {
  sid: 'r1',
  deviceMaintainNo: '12',
  deviceSid: 'd1',
  maintainType: 'edmmt_other',
  maintainPart: '托辊',
  createTime: '2024-05-20T08:00:00+08:00',
  state: 'edms_waiting_maintain',
}

it.each<[RepairListMode, string[], object]>([
  ['repairmanage', [], { stateList: [] }],
  ['repairapply', ['edms_maintained'], { stateList: ['edms_maintained'], maintainUserId: 'me' }],
  ['repairservice', [], { stateList: [], serviceUserId: 'me' }],
  ['repaircheck', [], { stateList: [], auditUserId: 'me' }],
  ['repairschedule', ['edms_not_arranged'], { stateList: ['edms_waiting_maintain'], isArrange: '1' }],
  ['repairschedule', ['edms_arranged'], { stateList: ['edms_waiting_maintain'], isArrange: '2' }],
  [
    'repairschedule',
    ['edms_not_arranged', 'edms_maintaining'],
    { stateList: ['edms_waiting_maintain', 'edms_maintaining'], isArrange: '1' },
  ],
  [
    'repairschedule',
    ['edms_not_arranged', 'edms_arranged'],
    { stateList: ['edms_waiting_maintain', 'edms_waiting_maintain'] },
  ],
])('the list %s requests the states %s', (mode, states, expected) => {
  const state = states.map((value) => ({ name: value, value }))
  const search: RepairSearch = { keyword: '12', filter: { state, type: [], createTime: [] } }
  expect(repairQuery(search, mode, 'me')).toEqual({ deviceMaintainNo: '12', maintainTypeList: [], ...expected })
})

it('shows a waiting repair as arranged if both people are assigned, but only to the planner', () => {
  const partlyAssigned = { ...task, serviceUserName: '丁卫东', auditUserName: '' }
  const fullyAssigned = { ...partlyAssigned, auditUserName: '蒋师傅' }
  expect([partlyAssigned, fullyAssigned].map((repair) => repairState(repair, 'repairschedule').name)).toEqual([
    '待安排',
    '已安排',
  ])
  expect(repairState(fullyAssigned, 'repairapply').name).toBe('待维修')
})

it('hides the previous end of a restarted repair, except from the planner', () => {
  const times = {
    maintainTime: '2024-05-20T09:00:00+08:00',
    serviceEndTime: '2024-05-20T14:00:00+08:00',
    repairTime: 5,
  }
  const ended = { serviceEndTime: '2024-05-20 14:00', repairTime: '5小时' }
  expect(repairFields({ ...task, ...times })).toMatchObject({ ...ended, remark: '无' })
  const restarted = { ...task, ...times, maintainTime: '2024-05-21T09:00:00+08:00' }
  expect(repairFields(restarted)).toMatchObject({ serviceEndTime: null, repairTime: null })
  expect(repairFields(restarted, { showsLastEnd: true })).toMatchObject(ended)
})
