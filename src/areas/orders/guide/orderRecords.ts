import { toInteger } from '@/common/form/numbers'
import { getDateFromBookTimeBaseParam } from '@/common/orders/bookingPeriods'
import { distanceLabel } from '@/common/orders/orderFields'
import type { Grade } from '@/store/records/concrete'
import type {
  BatchPlanBody,
  Order,
  OrderBody,
  OrderFeature,
  OrderSequence,
  OrderSequenceBody,
} from '@/store/records/order'
import type { Project } from '@/store/records/project'
import { restoreFormat } from '@/store/requests/normalize'
import { isPumped, PUMPS, pumpTotal, type GuideForm, type OrderStageForm } from './guideForm'

/** Everything that is needed to create the request data. */
export interface GuideInput {
  form: GuideForm
  stages: readonly OrderStageForm[]
  project: Project | undefined
  /** Name of the user's role group. */
  role: string | undefined
  grades: readonly Grade[]
  /** The orders that are changed (one for each stage) or copied. */
  orders: readonly Order[]
  sequence: OrderSequence | undefined
}

/** An order stores the customer's volume, speed and time separately from the salesman's. A request sets one side. */
type Side = 'customer' | 'salesman'

/** Converts a stage to the order that is sent to the server. */
export function getOrderInfoDataFormat(stage: OrderStageForm, side: Side, input: GuideInput): OrderBody {
  const { form, grades, orders } = input
  const volume = toInteger(stage.stageAmount) ?? 0
  // The plant may no longer offer the strength of an existing order.
  const strength = [...grades, ...orders].find(({ strengthNo }) => strengthNo === stage.strengthNo)
  const { center, radius, type } = form.prdTaskGeofence
  return {
    ...(side === 'salesman'
      ? { ecaSalesman: volume, ecphSalesman: stage.targetVolume }
      : { estimatedVolume: volume, targetVolume: stage.targetVolume }),
    address: form.address,
    prdTaskGeofence: { type: center.length ? type : '', center, radius },
    ...(input.role === 'sale' && { prdTaskTotalDist: distancesOf(input) }),
    contactName: form.contactName,
    contactMobileNo: form.contactMobileNo,
    remark: form.remark,
    strengthNo: stage.strengthNo,
    ...(strength?.strengthID && { strengthID: strength.strengthID }),
    prdTaskCharacteristic: stage.prdTaskCharacteristic.map(copyFeature),
    constructionSite: stage.constructionSite,
    stoneSpecification: stage.stoneSpecification,
    age: Number.parseInt(stage.age),
    slump: stage.slump,
    slumpDeviation: stage.slumpDeviation,
    pourWay: form.pourWay,
    ...pumpSizes(form),
  }
}

export function sequenceToCreate(input: GuideInput): OrderSequenceBody {
  const [etCustomerBegin, etCustomerEnd] = bookingWindow(input.form)
  return {
    tasks: input.stages.map((stage) => newOrder(stage, input)),
    isHazy: 1,
    remark: '',
    etCustomerBegin,
    etCustomerEnd,
    ...pumpCountsOf(input.form),
  }
}

export function planToCreate(input: GuideInput): BatchPlanBody {
  const { form, stages } = input
  const { bookDurationStart, bookDurationFinish, bookTime, bookFrequency } = form
  const [etCustomerBegin, etCustomerEnd] = getDateFromBookTimeBaseParam(bookDurationStart, bookTime)
  return {
    prdTask: {
      ...(stages[0] && newOrder(stages[0], input)),
      ...(isPumped(form) && { prdTaskPump: pumpsOf(form) }),
    },
    beginTime: bookDurationStart,
    endTime: bookDurationFinish,
    etCustomerBegin,
    etCustomerEnd,
    frequency: bookFrequency,
  }
}

export function orderToModify(side: Side, input: GuideInput): OrderBody {
  const { form, stages, orders } = input
  const { tid, taskID, distance } = orders[0] ?? {}
  return {
    ...(stages[0] && getOrderInfoDataFormat(stages[0], side, input)),
    ...restoreFormat({ tid, taskID, distance }, 'order:'),
    ...changedWindow(side, form),
    ...(isPumped(form) && { ...pumpCountsOf(form), prdTaskPump: pumpsOf(form) }),
  }
}

export function sequenceToModify(side: Side, input: GuideInput): OrderSequenceBody {
  const { form, stages, orders, sequence } = input
  return {
    tasks: stages.map((stage, index) => {
      const { tid, taskID, taskNo, distance } = orders[index] ?? {}
      return {
        ...getOrderInfoDataFormat(stage, side, input),
        ...restoreFormat({ tid, taskID, taskNo, distance }, 'order:'),
      }
    }),
    isHazy: 1,
    sid: sequence?.sid,
    ...changedWindow(side, form),
    ...pumpCountsOf(form),
  }
}

function newOrder(stage: OrderStageForm, input: GuideInput): OrderBody {
  return {
    ...getOrderInfoDataFormat(stage, 'customer', input),
    contractID: input.project?.contractID,
    createParty: input.role === 'customer' ? 'ptct_construction_site' : 'ptct_concrete_manufacturer',
  }
}

function changedWindow(side: Side, form: GuideForm): Partial<Order> {
  const [begin, end] = bookingWindow(form)
  return side === 'salesman'
    ? { etSalesmanBegin: begin, etSalesmanEnd: end }
    : { estimatedTime: begin, etCustomerEnd: end }
}

function bookingWindow({ bookDate, bookTime }: GuideForm): string[] {
  return getDateFromBookTimeBaseParam(bookDate, bookTime)
}

/** Copies a feature without the data that the server added for its original order. */
function copyFeature({ characteristicID, numberCubic = 0, data2 = 0 }: OrderFeature): OrderFeature {
  return { characteristicID, numberCubic, data2, price: 0 }
}

/** Returns the selected haul distances, one of which is always marked as the default. */
function distancesOf({ form, project }: GuideInput): OrderBody['prdTaskTotalDist'] {
  const chosen = form.totalDistances.flatMap(
    (label) => project?.totalDistances?.find((distance) => distanceLabel(distance) === label) ?? [],
  )
  const defaultDistance = chosen.find((distance) => distanceLabel(distance) === form.defaultDistance) ?? chosen[0]
  return chosen.map((distance) => ({
    contractTotalDistID: distance.contractTotalDistID,
    isDefault: distance === defaultDistance ? 1 : 0,
  }))
}

function pumpSizes(form: GuideForm): OrderBody {
  if (!isPumped(form)) return { pumpHeight: 0, pumpLength: 0, pumpArm: 0, points: form.points }
  const { pumpHeight, pumpLength, pumpArm } = form
  return {
    pumpHeight: toInteger(pumpHeight),
    pumpLength: toInteger(pumpLength),
    pumpArm: toInteger(pumpArm),
    points: pumpTotal(form),
  }
}

function pumpsOf(form: GuideForm): OrderBody['prdTaskPump'] {
  return PUMPS.map(({ key, type }) => ({ type, quantity: form[key] }))
}

function pumpCountsOf(form: GuideForm): OrderBody {
  return Object.fromEntries(PUMPS.map(({ key }) => [key, isPumped(form) ? form[key] : 0]))
}
