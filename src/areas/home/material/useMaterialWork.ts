import { ref, type Ref, type ShallowRef } from 'vue'
import { untilNextChange, useSessionCache } from '@/common/page/useSessionCache'
import { useDailyCache } from '@/common/page/useDailyCache'
import { useLiveData, type LoadPart } from '@/common/page/useLiveData'
import { useSettings } from '@/common/page/useSettings'
import { withLoadingOverlay } from '@/common/page/withLoadingOverlay'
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
  /** The queues at the plant: empty if they are not relevant to the driver, undefined if they failed to load. */
  queue?: MaterialQueue
}

interface MaterialFigures {
  today: MaterialSummary | null
  month: MaterialSummary | null
}

type LiveMaterialWork = ReturnType<typeof useLiveData<MaterialWork>> & {
  figures: Readonly<ShallowRef<MaterialFigures | undefined>>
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
const QUEUE_SETTINGS = { 'material-vehicle-wait-dist': 10_000 }
const DAY_SECONDS = 86_400

/** The current delivery of a driver who brings raw material. Near the plant, the truck is queued automatically. */
export function useMaterialWork(): LiveMaterialWork {
  const store = useMaterialdriverStore()
  const driver = { driverMobile: useLoginStore().getUserInfo?.mobileNo }
  const settings = useSettings(['other'], QUEUE_SETTINGS)

  const figures = useDailyCache<MaterialFigures>('material figures')
  async function fetchFigures() {
    const endTime = (DateUtil.getTodayTimestamp() + DAY_SECONDS) * 1000
    const since = (start: number) => ({ data: { ...driver, startTime: start * 1000, endTime } })
    const [today, month] = await Promise.all([
      store.fetchTodaySummary(since(DateUtil.getTodayTimestamp())),
      store.fetchMonthSummary(since(DateUtil.getThisMonthTimestamp())),
    ])
    figures.value = { today, month }
  }

  async function load(part: LoadPart): Promise<MaterialWork> {
    void fetchFigures().catch(DebugLog.log)
    const { data } = await store.fetchMaterialReceiptsForDriver({ data: { ...driver, state: OPEN_STATES } })
    const [receipt] = data
    if (receipt && EN_ROUTE_STATES.includes(receipt.state) && !checking)
      void check(join(receipt, false)).catch(DebugLog.log)
    const needsQueue = receipt && (receipt.state === 'mrs_transportation' || receipt.state === 'mrs_waiting')
    if (!needsQueue) return { receipt, queue: {} }
    return { receipt, queue: await part(store.fetchDriverQueue(), live.shown.value?.queue) }
  }

  const distance = ref<number>()
  /**
   * The running attempt to queue the truck, including the refresh after it. While it runs, no other automatic attempt
   * starts, and a manual one waits.
   */
  let checking: Promise<boolean> | undefined

  async function joinQueue(receipt: MaterialReceipt): Promise<void> {
    // A manual attempt can succeed even if the automatic one has failed.
    const isDone = await checking?.catch(() => false)
    if (!isDone) await check(withLoadingOverlay('正在处理中...', () => join(receipt, true)))
  }

  async function check(joining: Promise<boolean>): Promise<void> {
    const refreshed = joining.then((isDone) => (isDone ? live.update().then(() => true) : false))
    await (checking = refreshed.finally(() => (checking = undefined)))
  }

  async function join({ sid, plateNumber }: MaterialReceipt, isManual: boolean): Promise<boolean> {
    const refuse = (reason: string) => {
      notify(reason)
      return false
    }
    const place = await getTruckPosition(plateNumber)
    if (!place) return refuse(isManual ? '定位获取失败，无法排队过磅，请联系过磅员' : '定位获取失败')
    await useRmcmanufacturerStore().fetchRmcmanufacturer()
    const metres = metresToPlant(place)
    distance.value = metres === undefined ? undefined : metres / 1000
    if (metres === undefined) return isManual && refuse('搅拌站未设置地理围栏，请联系过磅员')
    const { 'material-vehicle-wait-dist': most } = await (isManual ? settings.loadOrUseDefaults() : settings.known())
    if (metres > most) {
      return isManual && refuse('您尚未在搅拌站内，不能排队过磅')
    }
    await store.modifyMaterialReceiptState({ data: { sid, state: 'mrs_waiting' } })
    live.applyChange(() => ({ receipt: store.getMaterialReceiptsForDriver.find((one) => one.sid === sid) }))
    notify('开始排队过磅', 'success')
    return true
  }

  const live = useLiveData(load, useSessionCache<MaterialWork>('material driver', untilNextChange('materialReceipt:')))
  return { ...live, figures, distance, joinQueue }
}
