import { currentTime } from '@/common/waybills/waybillState'
import type { CarState } from '@/config/vocabulary/cars'
import type { Waybill } from '@/store/records/waybill'
import { IsoDateUtil } from '@/util/isoDateUtil'
import { kilometres } from '@/util/values'
import type { DriverWork } from './driverWork'

type Fields = Record<keyof typeof names, string>

const names = {
  created: '创建时间',
  sent: '发货方量',
  begun: '生产时间',
  produced: '生产方量',
  due: '到达时间',
  left: '剩余距离',
  arrived: '到达时间',
  trucks: '工地车辆',
  signed: '签收方量',
  surplus: '剩余方量',
}

interface Stage {
  state: string
  stateClass: string
  titles: (keyof typeof names)[]
}

const stages: Partial<Record<CarState, Stage>> = {
  scst_queuing: { state: '排队中', stateClass: 'color_waybill_status_queuing', titles: ['created', 'sent'] },
  scst_loading: {
    state: '装料中',
    stateClass: 'color_waybill_status_loading',
    titles: ['created', 'begun', 'produced'],
  },
  scst_delivering: {
    state: '运送中',
    stateClass: 'color_waybill_status_delivering',
    titles: ['begun', 'due', 'left'],
  },
  scst_waiting: {
    state: '等待卸料',
    stateClass: 'color_waybill_status_waiting',
    titles: ['begun', 'arrived', 'trucks'],
  },
  scst_unloading: {
    state: '卸料中',
    stateClass: 'color_waybill_status_unloading',
    titles: ['begun', 'arrived', 'signed', 'surplus'],
  },
  scst_returning: {
    state: '回程中',
    stateClass: 'color_waybill_status_returning',
    titles: ['begun', 'arrived', 'signed', 'surplus'],
  },
}

interface DriverTrip extends Pick<Stage, 'state' | 'stateClass'> {
  load: string
  site: string
  fields: Fields
  titles: Partial<Fields>
}

/** Returns the texts of a driver's trip, or undefined if the waybill has no volume yet. */
export function driverTrip({ state, waybill, queues }: DriverWork, known: boolean): DriverTrip | undefined {
  const stage = stages[state]
  if (!stage || !waybill?.totalVolume) return undefined
  const { totalVolume, mixerName = '', distance, projectName } = waybill
  const atPlant = state === 'scst_queuing' || state === 'scst_loading'
  return {
    state: atPlant ? `${mixerName} ${stage.state}` : stage.state,
    stateClass: stage.stateClass,
    load: `${totalVolume}方混凝土${atPlant ? '' : ` 总距离${kilometres(distance)}`}`,
    site: known ? projectName : '派单中',
    fields: fieldsOf(waybill, queues.atSite),
    titles: Object.fromEntries(stage.titles.map((name) => [name, names[name]])),
  }
}

function fieldsOf(waybill: Waybill, atSite?: number): Fields {
  const { totalVolume, signVolume, surplusVolume, taskDetailCompute = {} } = waybill
  return {
    created: IsoDateUtil.time2LocalTime(waybill.createTime),
    sent: `${totalVolume}方`,
    begun: IsoDateUtil.time2LocalTime(waybill.startProductionTime),
    produced: `${totalVolume}方`,
    due: dueText(waybill),
    left: kilometres(taskDetailCompute.distanceLeft),
    arrived: IsoDateUtil.time2LocalTime(waybill.arriveTime),
    trucks: String(atSite ?? '–'),
    signed: `${signVolume ?? 0}方`,
    surplus: `${surplusVolume ?? 0}方`,
  }
}

function dueText(waybill: Waybill): string {
  if (waybill.taskDetailCompute?.estimatedArrivalTime === 0) return '0分钟内'
  const { text, minutes } = currentTime(waybill)
  return minutes === undefined ? text : `${text}内`
}
