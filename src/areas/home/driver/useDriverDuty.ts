import { withLoadingOverlay } from '@/common/page/withLoadingOverlay'
import { prepareLeaveNotice } from '@/common/record/confirmUnchanged'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import { skipsLocationCheck } from '@/flow/steps/driver'
import { metresToPlant } from '@/flow/parts/distances'
import type { WorkAction } from '../duty/ActionToolbar.vue'
import { ApiEndpoints } from '@/config/endpoints'
import { platform } from '@/platform'
import { getCurrentPosition } from '@/platform/position'
import { useCarStore } from '@/store/modules/car'
import { useWaybillStore } from '@/store/modules/waybill'
import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import type { CarState } from '@/store/records/car'
import type { Waybill } from '@/store/records/waybill'
import { ignoreFailure } from '@/store/requests/requestError'
import { notifyNoEffect } from '@/store/requests/updateRequests'
import { Abandoned, captureContext } from '@/store/requests/context'
import { notify } from '@/store/notify'
import { askUser } from '@/ui/alert'
import { DateUtil } from '@/util/dateUtil'
import { IsoDateUtil } from '@/util/isoDateUtil'
import type { DriverSettings, DriverWork } from './driverWork'

interface DutyOptions {
  work: () => DriverWork | undefined
  settings: () => DriverSettings
  /** Shows a duty change immediately after the server has accepted it. */
  showDutyChange: (newState?: CarState) => void
  /** Reloads the driver's work. */
  update: () => Promise<unknown>
}

interface DriverDuty {
  getActions: () => WorkAction[]
  /** Handles a tap on the truck's state. */
  changeState: () => Promise<unknown>
}

const PROCESSING = '正在处理'
/** The driver can go off duty only while the truck is in one of these states. */
const STATES_ALLOWING_OFF_DUTY: (CarState | undefined)[] = ['scst_in', 'scst_suspended', 'scst_maintenance']

/** The driver's duty actions. Each applies to the truck and trip that were shown when the driver tapped. */
export function useDriverDuty({ work, settings, showDutyChange, update }: DutyOptions): DriverDuty {
  const { mixer_drivers: flows } = FlowTable

  async function goOnDuty() {
    const id = work()?.car?.carID
    if (!id) return notify('您没有工作车辆，若需当班，请联系调度！')
    if (checkPhoneApp() && (await askUser('确定当班?'))) await runDutyFlow(flows.driverOnDutyFuncList, id)
  }

  async function goOffDuty() {
    const id = work()?.car?.carID
    if (!id) return notify('您没有工作车辆，请刷新页面再试！')
    const state = await readState(id)
    if (!state) return
    if (!STATES_ALLOWING_OFF_DUTY.includes(state)) return refuse('您正在工作中，若需要休班，请联系调度！')
    if (await askUser('确定休班?')) await runDutyFlow(flows.driverOffDutyFuncList, id)
  }

  async function pause() {
    const id = work()?.car?.carID
    if (!id || !(await askUser('确定暂停车辆?'))) return
    const state = await readState(id, { forSession: true })
    if (!state) return refuse('车辆信息返回异常，页面刷新后，再操作')
    if (state !== 'scst_in') return refuse('车辆状态已变更，页面刷新后，再操作')
    await runDutyFlow(flows.driverPauseFuncList, id)
  }

  async function standBy() {
    const id = work()?.car?.carID
    const notifyIfLeft = prepareLeaveNotice('车辆')
    if (!id || !(await checkAtPlant(id, '车辆不在厂商地理围栏内,无法设置搅拌车就绪'))) return
    if (!notifyIfLeft()) await confirmStandBy(id)
  }

  async function confirmStandBy(id: string) {
    if (!(await askUser('确定恢复车辆?'))) return
    const state = await withLoadingOverlay(PROCESSING, () => readState(id, { forSession: true }))
    if (!state) return refuse('车辆信息返回异常，页面刷新后再操作')
    if (state !== 'scst_suspended') return refuse('车辆状态已变更，页面刷新后再操作')
    await runDutyFlow(flows.driverStandbyFuncList, id)
  }

  /**
   * Ends the trip manually, in case GPS has not detected that the truck is back. After the driver has confirmed, this
   * continues even if they leave the screen.
   */
  async function forceStandBy() {
    const { waybill } = work() ?? {}
    if (!waybill || !checkPhoneApp()) return
    const isOnScreen = captureContext({ ofScreen: true })
    if (!(await askUser('你正在工作中，不能切换状态!是否强行回厂就绪?'))) return
    if (!(await checkAtPlant(waybill.carID, '无法强制就绪回厂,请保证车辆在场内'))) return
    const minSeconds = settings()['app-driver-complete-task-detail-interval']
    if (secondsSinceProduction(waybill) <= minSeconds) {
      return notify(`无法强制就绪回厂,请保证货单生产完成大于${minSeconds / 60}分钟`)
    }
    const completing = completeWaybill(waybill)
    // After the driver has left, the overlay would cover the next screen.
    const isCompleted = await (isOnScreen() ? withLoadingOverlay(PROCESSING, () => completing) : completing)
    const isNowSuspended = settings()['mixer-back-auto-state'] === 'scst_suspended'
    if (isCompleted) showDutyChange(isNowSuspended ? 'scst_suspended' : 'scst_in')
    const updated = update()
    if (isCompleted && isOnScreen()) await Promise.all([updated, isNowSuspended && confirmStandBy(waybill.carID)])
  }

  /**
   * Returns whether the truck and the driver are at the plant. The plant's settings decide which of them are checked.
   * If one is elsewhere, the driver sees a message: `awayMessage` for the truck, another one for the driver.
   */
  async function checkAtPlant(carID: string, awayMessage: string): Promise<boolean> {
    const {
      'app-set-vehicle-standby-mixer-inside': checksTruck,
      'app-set-vehicle-standby-driver-inside': checksPhone,
    } = settings()
    if (!checksTruck && !checksPhone) return true
    // A single overlay for both checks, because a second one could cover the next screen.
    const refusal = await withLoadingOverlay(
      PROCESSING,
      async () =>
        (checksTruck && (await checkTruckPosition(carID, awayMessage))) ||
        (checksPhone && (await checkPhonePosition())),
    )
    if (refusal) notify(refusal)
    return !refusal
  }

  function refuse(reason: string) {
    void update()
    return notifyNoEffect(reason, 'error', ApiEndpoints.MIXING_TRUCK_URL)
  }

  async function runDutyFlow(flow: (typeof flows)[keyof typeof flows], id: string) {
    const getTruck = () => ({ id })
    const input = { driverOnDuty: getTruck, driverOffDuty: getTruck, driverPause: getTruck, driverStandby: getTruck }
    const { results } = await runFlow(flow, input)
    showDutyChange(results.carState)
    void update()
  }

  function changeState(): Promise<unknown> {
    const { state, waybill } = work() ?? {}
    if (state === 'scst_in') return pause()
    if (state === 'scst_suspended') return standBy()
    if (state === 'scst_offduty') return goOnDuty()
    if (waybill) return forceStandBy()
    return Promise.resolve(notify('当前状态不能切换状态！'))
  }

  function getActions(): WorkAction[] {
    const { state, isOnDuty = false, waybill } = work() ?? {}
    const isPaused = state === 'scst_suspended'
    return [
      { title: '当班', icon: 'on_duty', enabled: Boolean(work()) && !isOnDuty, action: goOnDuty },
      { title: '休班', icon: 'off_duty', enabled: isOnDuty, action: goOffDuty },
      {
        title: '就绪',
        icon: 'ready',
        enabled: isPaused || Boolean(waybill),
        action: isPaused ? standBy : forceStandBy,
      },
      { title: '暂停', icon: 'pause', enabled: state === 'scst_in', action: pause },
    ]
  }

  return { getActions, changeState }
}

/**
 * Returns whether this is the phone app, and otherwise tells the driver to use it, because a browser may run on someone
 * else's computer. Developers may also use a browser.
 */
function checkPhoneApp(): boolean {
  if (platform.device.platform !== 'browser' || skipsLocationCheck()) return true
  notify('该功能只对APP开放，请打开APP进行操作')
  return false
}

/**
 * Reloads the truck's state, because a dispatcher may have changed it. Resolves to undefined on failure. With
 * `forSession`, the request continues after the driver has left the screen, for actions that are already confirmed.
 */
async function readState(id: string, options?: { forSession: true }): Promise<CarState | undefined> {
  const reply = await useCarStore().fetchCarInfo({ id }, options).catch(ignoreFailure)
  return reply?.data.state
}

async function completeWaybill({ taskDetailID: id }: Waybill): Promise<boolean> {
  const request = useWaybillStore().waybillComplete({ id, data: { notes: '司机端手动完成货单' } })
  return (await request.then(() => true, ignoreFailure)) ?? false
}

/** Returns `awayMessage` if the truck is not at the plant, or if there is no GPS data for it. */
async function checkTruckPosition(id: string, awayMessage: string): Promise<string | undefined> {
  const cars = useCarStore()
  await cars.judgeCarInsideBaseGeoFence({ id })
  // 0 means that the truck is inside the plant's geofence.
  return cars.getInsideBaseGeoFenceFlag === 0 ? undefined : awayMessage
}

async function checkPhonePosition(): Promise<string | undefined> {
  const radius = useRmcmanufacturerStore().getRmcmanufacturer?.geoFence?.radius
  const isSameSession = captureContext({})
  const position = await getCurrentPosition()
  // Don't change the trip after the driver has signed out, because another driver may have signed in.
  if (!isSameSession()) throw new Abandoned()
  const metres = position && metresToPlant(position)
  if (metres === undefined || radius === undefined) return '手机定位获取失败,无法设置搅拌车就绪'
  return metres <= radius ? undefined : '司机不在厂商地理围栏内,无法设置搅拌车就绪'
}

/**
 * Returns the seconds since the end of the production or, if this time is missing, since its start or the creation of
 * the waybill. Returns 0 if all are missing.
 */
function secondsSinceProduction({ endProductionTime, startProductionTime, createTime }: Waybill): number {
  const time = [endProductionTime, startProductionTime, createTime].find(IsoDateUtil.judgeDateIsValid)
  return time ? Date.now() / 1000 - DateUtil.date2Timestamp(time) : 0
}
