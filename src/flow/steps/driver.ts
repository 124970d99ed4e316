import { isDeveloperBuild } from '@/config/editions'
import { CAR_STATE_NAMES } from '@/config/vocabulary/cars'
import { platform, type Position } from '@/platform'
import { getCurrentPosition } from '@/platform/position'
import type { AppVm } from '@/store/appBus'
import type { FocusedMixer } from '@/store/modules/driver'
import type { CarState, MixerCar } from '@/store/records/car'
import { RequestError } from '@/store/requests/requestError'
import { notify } from '@/store/notify'
import { isDevMode } from '@/util/devMode'
import type { FlowOutput, StepInput } from '../types'
import { metresToPlant } from '../parts/distances'
import { step, STOP } from '../parts/step'

export const funcDriverPause = step<'driverPause'>({
  onFailure: 'continueWithResult',
  async run(root, params) {
    await root.driverPause(getTruckPayload(root, params))
    returnState(params, 'scst_suspended')
  },
})

export const funcDriverStandby = step<'driverStandby'>({
  onFailure: 'continueWithResult',
  async run(root, params) {
    await root.driverStandby(getTruckPayload(root, params))
    returnState(params, 'scst_in')
  },
})

export const funcDriverOffDuty = step<'driverOffDuty'>({
  onFailure: 'continueWithResult',
  async run(root, params) {
    await root.driverOffDuty(getTruckPayload(root, params))
    notify('状态切换成功', 'success')
    root.setDriverFocuseMixerIsOnDutyDriver({ value: false })
  },
})

/** Puts the driver on duty, which is possible only at the plant. */
export const funcDriverOnDuty = step<'driverOnDuty'>({
  onFailure: 'end',
  async run(root, params) {
    const isAllowedAnywhere = skipsLocationCheck()
    if (platform.device.platform === 'browser') return isAllowedAnywhere ? goOnDuty(root, params) : STOP

    const position = await getCurrentPosition()
    if (!position) return notify('您的定位获取失败，当班请联系调度！')
    await root.fetchRmcmanufacturer({}, { forSession: true })
    const refusal = isAllowedAnywhere ? undefined : checkDutyLocation(root, position)
    return refusal ? notify(refusal) : goOnDuty(root, params)
  },
})

/** Returns whether the user may go on duty in a browser or away from the plant. Only developers may. */
export function skipsLocationCheck(): boolean {
  return isDevMode() && isDeveloperBuild()
}

/** Returns a message if the driver can't go on duty at this position, otherwise undefined. */
function checkDutyLocation(root: AppVm, position: Position): string | undefined {
  const radius = root.getRmcmanufacturer()?.geoFence?.radius
  const distance = metresToPlant(position)
  if (distance === undefined || !radius) return '搅拌站未设置地理围栏，当班请联系调度！'
  return distance <= radius ? undefined : '您当前不在搅拌站，无法当班！'
}

async function goOnDuty(root: AppVm, params: StepInput['driverOnDuty'] & FlowOutput): Promise<void> {
  const { data } = await root.driverOnDuty(getTruckPayload(root, params))
  returnState(params, data.state)
  notify('状态切换成功', 'success')
  root.setDriverFocuseMixerIsOnDutyDriver({ value: true })
}

/** Selects the truck that the driver's home page shows. */
export const funcFetchDriverFocuseMixerInfo = step({
  needsInput: false,
  onFailure: 'end',
  async run(root) {
    const id = root.getUserId()
    const [{ data: boundMixers }, waybill] = await Promise.all([
      root.fetchDriverBoundMixers({ id }),
      root.fetchDriverDutyMixerWaybill({ id }),
    ])
    const isBound = (carID: string) => boundMixers.filter((car) => car.carID === carID).length === 1
    if (waybill) {
      const { carID, carNo } = waybill
      return root.setDriverFocuseMixerInfo({ carID, carNo, boundFlag: isBound(carID), isOnDutyDriver: true })
    }

    const drivenMixers = await fetchDrivenMixers(root)
    if (!drivenMixers) return
    const mixer = chooseMixer(drivenMixers)
    if (mixer) return selectMixer(root, mixer, { boundFlag: isBound(mixer.carID), isOnDutyDriver: true })
    // The driver can't go on duty with a truck that another driver is using.
    const freeMixers = boundMixers.filter(({ onDutyDriverOID }) => !onDutyDriverOID || onDutyDriverOID === id)
    const boundMixer = chooseMixer(freeMixers.length ? freeMixers : boundMixers)
    if (!boundMixer) notify('当前未绑定车辆')
    selectMixer(root, boundMixer, { boundFlag: Boolean(boundMixer), isOnDutyDriver: false })
  },
})

/**
 * Loads the trucks that the driver has taken over. If the request fails, it returns undefined, so that the current
 * truck stays selected. If there is no current truck, it throws the error, so that drivers aren't told that they have
 * no truck.
 */
async function fetchDrivenMixers(root: AppVm): Promise<MixerCar[] | undefined> {
  const filter = { driverID: root.getUserId(), state: ['scst_in', 'scst_suspended', 'scst_maintenance'] }
  try {
    const reply = await root.fetchAllMixerCars({ data: { sort: '-createTime', limit: -1, filter } })
    return reply.data
  } catch (error) {
    if (error instanceof RequestError && root.getDriverFocuseMixerOID()) return undefined
    throw error
  }
}

/** The driver gets no loads with these trucks. */
const UNUSABLE_STATES: readonly CarState[] = ['scst_maintenance', 'scst_disabled']

/**
 * Prefers the last truck that is ready, then the first that is paused, then the first that is usable, such as one whose
 * driver is off duty, then the first in maintenance, then any.
 */
function chooseMixer(cars: MixerCar[]): MixerCar | undefined {
  const findByState = (state: CarState, among = cars) => among.find((car) => car.state === state)
  return (
    findByState('scst_in', [...cars].reverse()) ??
    findByState('scst_suspended') ??
    cars.find(({ state }) => !UNUSABLE_STATES.includes(state)) ??
    findByState('scst_maintenance') ??
    cars[0]
  )
}

function selectMixer(
  root: AppVm,
  mixer: MixerCar | undefined,
  flags: Pick<FocusedMixer, 'boundFlag' | 'isOnDutyDriver'>,
): void {
  root.setDriverFocuseMixerInfo({ carID: mixer?.carID ?? null, carNo: mixer?.code ?? null, ...flags })
}

/** Returns the payload with the truck's id from the screen, or else with the id of the selected truck. */
function getTruckPayload(root: AppVm, { id }: { id?: string }) {
  return { id: id ?? root.getDriverFocuseMixerOID() ?? undefined }
}

/** Passes the truck's new state to the screen. */
function returnState(params: FlowOutput, state: CarState): void {
  params.carState = state
  params.carStateShow = CAR_STATE_NAMES[state]
}
