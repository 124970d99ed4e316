import { relevantTime } from '@/common/waybills/waybillState'
import type { CarState } from '@/config/vocabulary/cars'
import type { Waybill } from '@/store/records/waybill'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { kilometres } from '@/util/values'
import type { DriverWork } from './driverWork'

type Fields = Record<keyof typeof FIELD_TITLES, string>

const FIELD_TITLES = {
  created: '创建时间',
  shipped: '发货方量',
  productionStart: '生产时间',
  produced: '生产方量',
  estimatedArrival: '到达时间',
  distanceLeft: '剩余距离',
  arrived: '到达时间',
  trucksAtSite: '工地车辆',
  signed: '签收方量',
  surplus: '剩余方量',
}

interface Stage {
  state: string
  stateClass: string
  fields: (keyof typeof FIELD_TITLES)[]
}

const stages: Partial<Record<CarState, Stage>> = {
  scst_queuing: { state: '排队中', stateClass: 'color_waybill_status_queuing', fields: ['created', 'shipped'] },
  scst_loading: {
    state: '装料中',
    stateClass: 'color_waybill_status_loading',
    fields: ['created', 'productionStart', 'produced'],
  },
  scst_delivering: {
    state: '运送中',
    stateClass: 'color_waybill_status_delivering',
    fields: ['productionStart', 'estimatedArrival', 'distanceLeft'],
  },
  scst_waiting: {
    state: '等待卸料',
    stateClass: 'color_waybill_status_waiting',
    fields: ['productionStart', 'arrived', 'trucksAtSite'],
  },
  scst_unloading: {
    state: '卸料中',
    stateClass: 'color_waybill_status_unloading',
    fields: ['productionStart', 'arrived', 'signed', 'surplus'],
  },
  scst_returning: {
    state: '回程中',
    stateClass: 'color_waybill_status_returning',
    fields: ['productionStart', 'arrived', 'signed', 'surplus'],
  },
}

interface DriverTrip extends Pick<Stage, 'state' | 'stateClass'> {
  load: string
  site: string
  fields: Fields
  titles: Partial<Fields>
}

/** Returns the texts of a driver's trip, or undefined if the driver has no trip or its volume is unknown. */
export function driverTrip({ state, waybill, queues }: DriverWork, isWaybillVisible: boolean): DriverTrip | undefined {
  const stage = stages[state]
  if (!stage || !waybill?.totalVolume) return undefined
  const { totalVolume, mixerName = '', distance, projectName } = waybill
  const atPlant = state === 'scst_queuing' || state === 'scst_loading'
  return {
    state: atPlant ? `${mixerName} ${stage.state}` : stage.state,
    stateClass: stage.stateClass,
    load: `${totalVolume}方混凝土${atPlant ? '' : ` 总距离${kilometres(distance)}`}`,
    site: isWaybillVisible ? projectName : '派单中',
    fields: fieldsOf(waybill, queues.atSite),
    titles: Object.fromEntries(stage.fields.map((name) => [name, FIELD_TITLES[name]])),
  }
}

function fieldsOf(waybill: Waybill, atSite?: number): Fields {
  const { totalVolume, signVolume, surplusVolume, taskDetailCompute = {} } = waybill
  return {
    created: IsoDateUtil.time2LocalTime(waybill.createTime),
    shipped: `${totalVolume}方`,
    productionStart: IsoDateUtil.time2LocalTime(waybill.startProductionTime),
    // The volume to produce, not the volume produced so far.
    produced: `${totalVolume}方`,
    estimatedArrival: formatArrival(waybill),
    distanceLeft: kilometres(taskDetailCompute.distanceLeft),
    arrived: IsoDateUtil.time2LocalTime(waybill.arriveTime),
    trucksAtSite: String(atSite ?? '–'),
    signed: `${signVolume ?? 0}方`,
    surplus: `${surplusVolume ?? 0}方`,
  }
}

function formatArrival(waybill: Waybill): string {
  // `relevantTime` returns an empty text for 0.
  if (waybill.taskDetailCompute?.estimatedArrivalTime === 0) return '0分钟内'
  // The truck is on its way, even if the waybill still has an earlier state.
  const { text, minutes } = relevantTime({ ...waybill, state: 'ptds_delivering' })
  return minutes === undefined ? text : `${text}内`
}
