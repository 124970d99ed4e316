import { computed, ref, watch, type ComputedRef, type ShallowRef } from 'vue'
import { untilNextChange, useSessionCache } from '@/common/page/useSessionCache'
import { useDailyCache } from '@/common/page/useDailyCache'
import { requirePlant } from '@/common/page/requirePlant'
import { useLiveData } from '@/common/page/useLiveData'
import { usePumpStore } from '@/store/modules/pump'
import { useLoginStore } from '@/store/modules/login'
import type { PumpTask } from '@/store/records/siteTask'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { fetchTripFigures, type TripFigures } from '../duty/tripFigures'

interface CrewTask extends PumpTask {
  /** Names of the pumpmen, with a mark for the one on duty. */
  pumpmansDisp: string
}

type LivePumpWork = ReturnType<typeof useLiveData<readonly CrewTask[]>> & {
  figures: Readonly<ShallowRef<TripFigures | undefined>>
  /** The selected task. */
  task: ComputedRef<CrewTask | undefined>
  show: (task: CrewTask) => void
  /** Shows who is on duty with a pump car, immediately after the server has accepted the change. */
  showDuty: (pumpCarID: string, pumpmanID?: string) => void
}

/** The user's running pump tasks, newest first, and the statistics of this month and today. */
export function usePumpWork(): LivePumpWork {
  const figures = useDailyCache<TripFigures>('pump figures')

  const live = useLiveData<readonly CrewTask[]>(
    async () => {
      const query = { id: useLoginStore().getUserId, data: { sort: '-createTime' } }
      const tasks = usePumpStore().fetchMyExecutingPumpTasks(query)
      requirePlant()
      fetchTripFigures('pumpman').then((known) => (figures.value = known), DebugLog.log)
      const { data } = await tasks
      return data.map((task) => ({ ...task, pumpmansDisp: crewOf(task) }))
    },
    useSessionCache<readonly CrewTask[]>('pump tasks', untilNextChange('pump:')),
  )

  const shownID = ref(LocalStore.readJson('activePumpTaskInfo', isTask)?.pumpTaskID)
  const task = computed(
    () => live.shown.value?.find(({ pumpTaskID }) => pumpTaskID === shownID.value) ?? live.shown.value?.[0],
  )
  function show(shown: CrewTask): void {
    shownID.value = shown.pumpTaskID
    LocalStore.set('activePumpTaskInfo', JSON.stringify(shown))
  }
  watch(task, (shown) => shown && show(shown))

  function showDuty(pumpCarID: string, pumpCarOnDutyPumpmanID?: string): void {
    live.applyChange((tasks) =>
      tasks.map((one) => {
        if (one.pumpCarID !== pumpCarID) return one
        const changed = { ...one, pumpCarOnDutyPumpmanID }
        return { ...changed, pumpmansDisp: crewOf(changed) }
      }),
    )
  }

  return { ...live, figures, task, show, showDuty }
}

function crewOf({ pumpmans, pumpCarOnDutyPumpmanID }: PumpTask): string {
  return (pumpmans ?? [])
    .map(({ pumpmanID, pumpmanName = '' }) => `${pumpmanName}${pumpmanID === pumpCarOnDutyPumpmanID ? '(当班)' : ''};`)
    .join('')
}

function isTask(value: unknown): value is Pick<PumpTask, 'pumpTaskID'> {
  return typeof (value as Partial<PumpTask> | null)?.pumpTaskID === 'string'
}
