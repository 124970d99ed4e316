import { ref, type Ref, type ShallowRef } from 'vue'
import { untilNextChange, useCachedRef } from '@/common/page/useCachedRef'
import { useDailyCachedRef } from '@/common/page/useDailyCachedRef'
import { useLiveData, type LoadPart } from '@/common/page/useLiveData'
import { useSettings } from '@/common/page/useSettings'
import { withLoadingOverlay } from '@/common/page/withLoadingOverlay'
import { prepareLeaveNotice } from '@/common/record/confirmUnchanged'
import { metresToPlant } from '@/flow/parts/distances'
import { useLoginStore } from '@/store/modules/login'
import { useMaterialdriverStore } from '@/store/modules/materialdriver'
import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import type {
  MaterialQueue,
  MaterialReceipt,
  MaterialReceiptState,
  MaterialSummary,
} from '@/store/records/materialReceipt'
import { notify } from '@/store/notify'
import { DateUtil } from '@/util/dateUtil'
import { DebugLog } from '@/util/debugLog'
import { getTruckPosition } from '@/common/map/materialTruck'

export interface MaterialWork {
  /** The current delivery. */
  receipt?: MaterialReceipt
  /** The queues at the plant: empty if they are not relevant to the driver, undefined until they have loaded. */
  queue?: MaterialQueue
}

interface MaterialStatistics {
  today: MaterialSummary | null
  month: MaterialSummary | null
}

type LiveMaterialWork = ReturnType<typeof useLiveData<MaterialWork>> & {
  statistics: Readonly<ShallowRef<MaterialStatistics | undefined>>
  /** Kilometres between truck and plant; undefined until they are known. */
  distance: Readonly<Ref<number | undefined>>
  /** Puts the truck into the queue for the weighbridge, if it is near enough. */
  joinQueue: (receipt: MaterialReceipt) => Promise<void>
}

const OPEN_STATES: MaterialReceiptState[] = [
  'mrs_signing',
  'mrs_transportation',
  'mrs_waiting',
  'mrs_unloading',
  'mrs_back',
]
const EN_ROUTE_STATES: MaterialReceiptState[] = ['mrs_signing', 'mrs_transportation']
/** Default of the plant's setting: a truck can join the queue within this distance of the plant, in metres. */
const QUEUE_SETTINGS = { 'material-vehicle-wait-dist': 10_000 }
const DAY_SECONDS = 86_400

/** The current delivery of a driver who brings raw material. Near the plant, the truck is queued automatically. */
export function useMaterialWork(): LiveMaterialWork {
  const store = useMaterialdriverStore()
  const driver = { driverMobile: useLoginStore().getUserInfo?.mobileNo }
  const settings = useSettings(['other'], QUEUE_SETTINGS)

  const statistics = useDailyCachedRef<MaterialStatistics>('material statistics')
  async function fetchStatistics() {
    const endTime = (DateUtil.getTodayTimestamp() + DAY_SECONDS) * 1000
    const querySince = (start: number) => ({ data: { ...driver, startTime: start * 1000, endTime } })
    const [today, month] = await Promise.all([
      store.fetchTodaySummary(querySince(DateUtil.getTodayTimestamp())),
      store.fetchMonthSummary(querySince(DateUtil.getThisMonthTimestamp())),
    ])
    statistics.value = { today, month }
  }

  async function load(loadPart: LoadPart): Promise<MaterialWork> {
    void fetchStatistics().catch(DebugLog.log)
    const { data } = await store.fetchMaterialReceiptsForDriver({ data: { ...driver, state: OPEN_STATES } })
    const [receipt] = data
    if (receipt && EN_ROUTE_STATES.includes(receipt.state) && !runningAttempt)
      void trackAttempt(queueTruck(receipt, false)).catch(DebugLog.log)
    const needsQueue = receipt && (receipt.state === 'mrs_transportation' || receipt.state === 'mrs_waiting')
    if (!needsQueue) return { receipt, queue: {} }
    return { receipt, queue: await loadPart(store.fetchDriverQueue(), live.shown.value?.queue) }
  }

  const distance = ref<number>()
  /**
   * The running attempt to queue the truck, including the refresh after it. While it runs, no other automatic attempt
   * starts, and a manual one waits.
   */
  let runningAttempt: Promise<boolean> | undefined

  async function joinQueue(receipt: MaterialReceipt): Promise<void> {
    const notifyIfLeft = prepareLeaveNotice('货单')
    // A manual attempt can succeed even if the automatic one has failed.
    const isQueued = await runningAttempt?.catch(() => false)
    if (isQueued || notifyIfLeft()) return
    await trackAttempt(withLoadingOverlay('正在处理中...', () => queueTruck(receipt, true)))
  }

  async function trackAttempt(attempt: Promise<boolean>): Promise<void> {
    const refreshed = attempt.then((isQueued) => (isQueued ? live.update().then(() => true) : false))
    await (runningAttempt = refreshed.finally(() => (runningAttempt = undefined)))
  }

  /** Queues the truck if it is near enough, and returns whether it did. */
  async function queueTruck({ sid, plateNumber }: MaterialReceipt, isManual: boolean): Promise<boolean> {
    const notifyIfLeft = prepareLeaveNotice('货单')
    const isNear = await isTruckNear(plateNumber, isManual).finally(() => isManual && notifyIfLeft())
    if (!isNear) return false
    await store.modifyMaterialReceiptState({ data: { sid, state: 'mrs_waiting' } })
    live.applyChange(() => ({ receipt: store.getMaterialReceiptsForDriver.find((receipt) => receipt.sid === sid) }))
    notify('开始排队过磅', 'success')
    return true
  }

  /** Returns whether the truck is near enough to be queued. Only after a manual attempt, tells the driver if it isn't. */
  async function isTruckNear(plateNumber: string, isManual: boolean): Promise<boolean> {
    const refuse = (reason: string) => {
      notify(reason)
      return false
    }
    const position = await getTruckPosition(plateNumber)
    if (!position) return refuse(isManual ? '定位获取失败，无法排队过磅，请联系过磅员' : '定位获取失败')
    await useRmcmanufacturerStore().fetchRmcmanufacturer()
    const metres = metresToPlant(position)
    distance.value = metres === undefined ? undefined : metres / 1000
    if (metres === undefined) return isManual && refuse('搅拌站未设置地理围栏，请联系过磅员')
    const { 'material-vehicle-wait-dist': maxMetres } = await (isManual
      ? settings.loadOrUseDefaults()
      : settings.load())
    return metres <= maxMetres || (isManual && refuse('您尚未在搅拌站内，不能排队过磅'))
  }

  const live = useLiveData(load, useCachedRef<MaterialWork>('material driver', untilNextChange('materialReceipt:')))
  return { ...live, statistics, distance, joinQueue }
}
