import { pick, stepsOf, type StepModel } from './tables'

const steps = ['就绪', '工作中', '维护中', '停用']

/** The states of a mixer truck or a pump truck. */
const states = {
  scst_in: { label: '就绪中', color: '#40d976', step: 1, title: steps },
  scst_suspended: { label: '暂停中', color: '#ff9300', step: 2, title: ['就绪', '暂停中', '维护中', '停用'] },
  scst_queuing: { label: '排队中', color: '#36a3f7', step: 2, title: steps },
  scst_loading: { label: '装料中', color: '#40d976', step: 2, title: steps },
  scst_delivering: { label: '运送中', color: '#36a3f7', step: 2, title: steps },
  scst_waiting: { label: '等待卸料', color: '#36a3f7', step: 2, title: steps },
  scst_unloading: { label: '施工中', color: '#ff9300', step: 2, title: steps },
  scst_returning: { label: '回程中', color: '#36a3f7', step: 2, title: steps },
  scst_maintenance: { label: '维护中', color: '#8c8c8c', step: 3, title: steps },
  scst_offduty: { label: '休班中', color: '#36a3f7', step: 4, title: ['就绪', '工作中', '维护中', '休班中'] },
  scst_disabled: { label: '停用中', color: '#595959', step: 4, title: steps },
} satisfies Record<string, StepModel & { label: string; color: string }>

export type CarState = keyof typeof states

/** Trucks with a load, or on their way back from a delivery. */
export const AWAY_CAR_STATES: readonly CarState[] = [
  'scst_delivering',
  'scst_waiting',
  'scst_unloading',
  'scst_returning',
]
/** Trucks with a waybill. */
export const WORKING_CAR_STATES: readonly CarState[] = ['scst_queuing', 'scst_loading', ...AWAY_CAR_STATES]

export const CAR_STATE_NAMES = {
  ...pick(states, 'label'),
  // Titles of steps, not states.
  idle: '就绪',
  working: '工作中',
  broken: '停用',
} as const
export const CAR_STATE_COLORS = pick(states, 'color')
export const CAR_STATE_STEPS = stepsOf(states)
export const CAR_FIELD_TITLES = {
  code: '车辆编号',
  plateNumber: '车牌号',
  capacityNominal: '额定载荷',
  weightEmpty: '空载重量',
  onDutyDriverName: '当班司机',
  onDutyDriverMobileNo: '联系电话',
} as const
