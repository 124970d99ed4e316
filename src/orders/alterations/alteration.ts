import { atLeast, atMost, filled, notLonger, notZero } from '@/common/form/rules'
import type { FieldSpecs } from '@/common/form/useForm'
import type { OpeningTime } from '@/common/orders/openingTime'
import { getBookTimeFromDateBaseParam, getDateFromBookTimeBaseParam } from '@/common/orders/bookingPeriods'
import { IsoDateUtil } from '@/util/isoDateUtil'
import type { Order, OrderAlterationBody } from '@/store/records/order'
import { dayFromToday } from '@/util/dateUtil'

/** What can be changed of an order that the plant has planned, and why. */
interface AlterationForm extends OpeningTime {
  estimatedVolume: number
  /** A typed volume is sent as a text with two decimals. */
  isVolumeTyped: boolean
  targetVolume: number
  alterReason: string
}

export const ALTER_REASONS = ['工地未准备好', '天气异常']

export function emptyAlteration(): AlterationForm {
  return {
    bookDate: dayFromToday(1),
    bookTime: '',
    estimatedVolume: 10,
    isVolumeTyped: false,
    targetVolume: 35,
    alterReason: '工地未准备好',
  }
}

/** The form begins with what the customer booked. */
export function bookedValues(order: Order): Partial<AlterationForm> {
  return {
    ...(bookedTime(order.estimatedTime, order.etCustomerEnd) ?? { bookDate: '', bookTime: '' }),
    estimatedVolume: order.estimatedVolume,
    targetVolume: order.targetVolume,
  }
}

export function alterationFields(periods: readonly string[]): FieldSpecs<AlterationForm> {
  return {
    bookDate: { label: '预约开盘日期', required: true, rules: [filled('预约日期不能为空')] },
    bookTime: {
      label: '预约开盘时段',
      required: true,
      // The plant may have divided its day anew since the order was booked.
      rules: [(period) => !periods.includes(period) && '预约时段不能为空'],
    },
    estimatedVolume: {
      label: '预约供货方量',
      required: true,
      rules: [
        notZero('预约方量不能为空'),
        atMost(100000, '预约方量不得超过100000方'),
        atLeast(1, '预约方量不得小于1方'),
      ],
    },
    targetVolume: {
      label: '预约供货速度',
      required: true,
      rules: [notZero('供货速度不能为空'), atMost(120, '预计供货速度不能超过120')],
    },
    alterReason: {
      label: '订单变更原因',
      required: true,
      rules: [filled('变更原因不能为空'), notLonger(100, '内容要小于100个字')],
    },
  }
}

/** Up to 100 cubic metres more or less than booked. */
export function volumeBounds({ estimatedVolume = 0 }: Order): { min: number; max: number } {
  const least = estimatedVolume - 100
  return { min: least > 0 ? least : 1, max: estimatedVolume + 100 }
}

/** The first day that can be asked for: the plant needs time, most of all for pumps. */
export function earliestDay({ pourWay }: Order, isSale: boolean): string {
  if (isSale) return dayFromToday()
  return dayFromToday(pourWay === 'ptpw_pumping' ? 2 : 1)
}

export function changesTime(order: Order, { bookDate, bookTime }: OpeningTime): boolean {
  const planned = bookedTime(order.etSchedulerBegin, order.etSchedulerEnd)
  return planned?.bookDate !== bookDate || planned.bookTime !== bookTime
}

/** What differs from the dispatcher's plan, under the server's names. */
export function changesOf(order: Order, form: AlterationForm): Record<string, number | string | undefined> {
  const { estimatedVolume: volume, targetVolume: speed } = form
  const [etStart, etEnd] = getDateFromBookTimeBaseParam(form.bookDate, form.bookTime)
  return {
    ...(volume !== order.ecaScheduler && { ca: form.isVolumeTyped ? volume.toFixed(2) : volume }),
    ...(speed !== order.ecphScheduler && { ecph: speed }),
    ...(changesTime(order, form) && { etStart, etEnd }),
  }
}

export function alterationBody(
  order: Order,
  form: AlterationForm,
  creatorRole: string | undefined,
): OrderAlterationBody {
  return {
    taskID: order.taskID,
    remark: form.alterReason,
    changes: JSON.stringify(changesOf(order, form)),
    creatorRole,
  }
}

function bookedTime(begin = '', end = ''): OpeningTime | undefined {
  const isSet = [begin, end].every(IsoDateUtil.judgeDateIsValid)
  return (isSet && getBookTimeFromDateBaseParam(begin, end)) || undefined
}
