import { atLeast, atMost, filled, notLonger, notZero } from '@/common/form/rules'
import type { FieldSpecs } from '@/common/form/useForm'
import { postponeToTomorrow, type OpeningTime } from '@/common/orders/openingTime'
import { getBookTimeFromDateBaseParam, getDateFromBookTimeBaseParam } from '@/common/orders/bookingPeriods'
import { IsoDateUtil } from '@/util/isoDateUtil'
import type { Order, OrderAlterationBody } from '@/store/records/order'
import { dayFromToday } from '@/util/dateUtil'

/** Values of the form that asks the plant to change an order that it has already planned. */
export interface AlterationForm extends OpeningTime {
  estimatedVolume: number | null
  /** Whether the user typed the volume, which is then sent as text with two decimals. */
  isVolumeTyped: boolean
  targetVolume: number | null
  alterReason: string
}

/** Returns whether the user has edited a field. */
type IsTouched = (field: keyof AlterationForm) => boolean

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

/** Initial values of the form: what the customer has booked. */
export function bookedValues(order: Order): Partial<AlterationForm> {
  return {
    ...(toOpeningTime(order.estimatedTime, order.etCustomerEnd) ?? { bookDate: '', bookTime: '' }),
    estimatedVolume: order.estimatedVolume,
    targetVolume: order.targetVolume,
  }
}

export function alterationFields(periods: readonly string[], isTouched: IsTouched): FieldSpecs<AlterationForm> {
  const isTimeEdited = isTimeTouched(isTouched)
  return {
    bookDate: {
      label: '预约开盘日期',
      required: true,
      rules: [(day) => isTimeEdited && !day && '预约日期不能为空'],
    },
    bookTime: {
      label: '预约开盘时段',
      required: true,
      // The plant may have changed its booking periods since the order was booked.
      rules: [(period) => isTimeEdited && !periods.includes(period) && '预约时段不能为空'],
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

/** The volume may change by up to 100 cubic metres. */
export function volumeBounds({ estimatedVolume = 0 }: Order): { min: number; max: number } {
  const min = estimatedVolume - 100
  return { min: min > 0 ? min : 1, max: estimatedVolume + 100 }
}

/**
 * Returns the first day that can be requested. Salesmen can request today. Others can request tomorrow, or the day
 * after tomorrow if the order needs a pump.
 */
export function earliestDay({ pourWay }: Order, isSale: boolean, day = dayFromToday): string {
  if (isSale) return day()
  return day(pourWay === 'ptpw_pumping' ? 2 : 1)
}

function isTimeTouched(isTouched: IsTouched): boolean {
  return isTouched('bookDate') || isTouched('bookTime')
}

/**
 * Whether the user has edited neither time nor volume nor speed. The request then asks the plant to return to the
 * booked values.
 */
function restoresBooking(isTouched: IsTouched): boolean {
  return !isTimeTouched(isTouched) && !isTouched('estimatedVolume') && !isTouched('targetVolume')
}

/** Returns whether the request contains a new opening time. */
export function includesTimeChange(order: Order, form: OpeningTime, isTouched: IsTouched): boolean {
  const planned = plannedTime(order)
  // A booked time that has passed cannot be requested again.
  const isTimeRequested = restoresBooking(isTouched)
    ? form.bookTime !== '' && !postponeToTomorrow(form)
    : isTimeTouched(isTouched)
  return isTimeRequested && (planned?.bookDate !== form.bookDate || planned.bookTime !== form.bookTime)
}

/** Returns the requested values that differ from the plant's plan, under the server's field names. */
export function getChanges(
  order: Order,
  form: AlterationForm,
  isTouched: IsTouched,
): Record<string, number | string | null | undefined> {
  const { estimatedVolume: volume, targetVolume: speed } = form
  const isChange = (field: 'estimatedVolume' | 'targetVolume', ...planned: (number | undefined)[]) =>
    (isTouched(field) || restoresBooking(isTouched)) && form[field] !== planned.find(Boolean)
  const [etStart, etEnd] = getDateFromBookTimeBaseParam(form.bookDate, form.bookTime)
  return {
    ...(isChange('estimatedVolume', order.ecaScheduler, order.scheduledCa, order.estimatedVolume) && {
      ca: form.isVolumeTyped ? volume?.toFixed(2) : volume,
    }),
    ...(isChange('targetVolume', order.ecphScheduler, order.scheduledEcph, order.targetVolume) && { ecph: speed }),
    ...(includesTimeChange(order, form, isTouched) && { etStart, etEnd }),
  }
}

export function alterationBody(
  order: Order,
  changes: ReturnType<typeof getChanges>,
  { alterReason: remark }: AlterationForm,
  creatorRole: string | undefined,
): OrderAlterationBody {
  return {
    taskID: order.taskID,
    remark,
    changes: JSON.stringify(changes),
    creatorRole,
  }
}

/** Returns the time that the dispatcher planned, or else the arranged time, or else the booked time. */
function plannedTime(order: Order): OpeningTime | undefined {
  return (
    toOpeningTime(order.etSchedulerBegin, order.etSchedulerEnd) ??
    toOpeningTime(order.arrangeTime, order.arrangeTime) ??
    toOpeningTime(order.estimatedTime, order.etCustomerEnd)
  )
}

function toOpeningTime(begin = '', end = ''): OpeningTime | undefined {
  const isSet = [begin, end].every(IsoDateUtil.judgeDateIsValid)
  return (isSet && getBookTimeFromDateBaseParam(begin, end)) || undefined
}
