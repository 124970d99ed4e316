import type { Option } from '@/common/form/options'
import type { PartyRoute } from './parties'

/** Details of an applicant's work. The form asks only for those that belong to the chosen job. */
export interface JoinDetail {
  rentalCompanyName: string
  project: string
  salesman: string
  materialCompanyName: string
  transportCompanyName: string
  vehicleType: string
  carPlateNumber: string
  pumpArm: string
  pumpType: string
  carNo: string
  defaultLoad: string
  maxLoad: string
  emptyWeight: string
}

export type DetailField = keyof JoinDetail

/** Labels of the fields, in the order of the form. */
export const detailLabels: Readonly<Record<DetailField, string>> = {
  rentalCompanyName: '租赁公司名称',
  project: '负责的工程名称',
  salesman: '对接的业务员',
  materialCompanyName: '原料厂商',
  transportCompanyName: '运输单位',
  vehicleType: '车辆类型',
  carPlateNumber: '车牌号',
  pumpArm: '泵车臂长',
  // Refines the vehicle type of a fixed pump. Both fields have the same label on purpose.
  pumpType: '车辆类型',
  carNo: '车辆编号',
  defaultLoad: '额定载荷',
  maxLoad: '最大载荷',
  emptyWeight: '空载重量',
}

export const numericFields: readonly DetailField[] = ['pumpArm', 'defaultLoad', 'maxLoad', 'emptyWeight']

const FIXED_PUMP = 'scsp_fixed_pump'
const PORTABLE_PUMP = 'scsp_portable_pump'

const pumpVehicles = [
  { value: FIXED_PUMP, name: '固定泵' },
  { value: PORTABLE_PUMP, name: '汽车泵' },
]
const materialVehicles = [
  { value: 'scsp_admixture', name: '外加剂车' },
  { value: 'scsp_cementing', name: '水泥车' },
  { value: 'scsp_dump', name: '砂石车' },
  { value: 'scsp_flyash', name: '粉煤灰车' },
  { value: 'scsp_mineral', name: '矿粉车' },
]
const pumpTypes = [
  { value: 'scpt_ground_pump', name: '地泵' },
  { value: 'scpt_on_car_pump', name: '车载泵' },
]

/** Returns the options of a select field, or undefined for a text field. */
export function optionsOf(field: DetailField, party: PartyRoute): readonly Option<string>[] | undefined {
  if (field === 'pumpType') return pumpTypes
  if (field === 'vehicleType') return party === 'materialinfo' ? materialVehicles : pumpVehicles
  return undefined
}

const MIXER_DRIVER = '搅拌车司机'
const PUMP_OPERATOR = '泵工'
const OTHER = '其他'

const partyFields: Readonly<Record<PartyRoute, readonly DetailField[]>> = {
  rmcmanufacturersinfo: [],
  rentalinfo: ['rentalCompanyName'],
  customerinfo: ['project', 'salesman'],
  materialinfo: ['materialCompanyName', 'transportCompanyName', 'vehicleType', 'carPlateNumber'],
}

function isPlantOrRental(party: PartyRoute): boolean {
  return party === 'rmcmanufacturersinfo' || party === 'rentalinfo'
}

/** Returns the fields to show for the chosen job; none before a job is chosen. */
export function getJobFields(party: PartyRoute, job: string, { vehicleType }: JoinDetail): DetailField[] {
  if (!job || job === OTHER) return []
  const fields = [...partyFields[party]]
  if (!isPlantOrRental(party)) return fields
  if (job === MIXER_DRIVER) fields.push('carPlateNumber', 'carNo', 'defaultLoad', 'maxLoad', 'emptyWeight')
  if (job === PUMP_OPERATOR) {
    fields.push('vehicleType', 'carPlateNumber')
    if (vehicleType === PORTABLE_PUMP) fields.push('pumpArm')
    if (vehicleType === FIXED_PUMP) fields.push('pumpType')
  }
  return fields
}

/**
 * Returns the fields of this job as JSON, with the keys in the order that the plant expects. Empty fields are omitted,
 * except for the name of the rental company.
 */
export function toDetailJson(party: PartyRoute, job: string, detail: JoinDetail): string {
  const jobFields = getJobFields(party, job, detail)
  const pickFilled = (...fields: DetailField[]) =>
    Object.fromEntries(fields.filter((field) => jobFields.includes(field) && detail[field]).map((f) => [f, detail[f]]))
  return JSON.stringify({
    ...(jobFields.includes('rentalCompanyName') && { rentalCompanyName: detail.rentalCompanyName }),
    ...pickFilled('project', 'salesman', 'materialCompanyName', 'transportCompanyName'),
    // Only mixer drivers have the field `carNo`. The form doesn't ask them for the type of their vehicle.
    ...(jobFields.includes('carNo') && { vehicleType: 'scsp_mixer' }),
    ...pickFilled('carPlateNumber', 'carNo', 'defaultLoad', 'maxLoad', 'emptyWeight'),
    ...pickFilled('vehicleType', 'pumpArm', 'pumpType'),
  })
}

const platePatterns = [
  /^[\u4e00-\u9fa5][A-Z\d]{6}$/,
  /^[A-Z]{2}[A-Z\d]{2}[A-Z\d\u4e00-\u9fa5][A-Z\d]{4}$/,
  /^[\u4e00-\u9fa5][A-Z\d]{5}[挂学警军港澳]$/,
  /^[A-Z]{2}\d{5}$/,
  /^(08|38)[A-Z\d]{4}[A-Z\d挂学警军港澳]$/,
]

/** Returns an error message if the text is not a number plate, and otherwise false. */
export function vehicleNoMatch(plate: string): string | false {
  return !platePatterns.some((pattern) => pattern.test(plate)) && '车牌号有误，请重填'
}
