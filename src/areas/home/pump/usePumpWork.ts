import { computed, ref, watch, type ComputedRef, type ShallowRef } from 'vue'
import { untilNextChange, useCachedRef } from '@/common/page/useCachedRef'
import { useDailyCachedRef } from '@/common/page/useDailyCachedRef'
import { usePlantRefresh } from '@/common/page/usePlantRefresh'
import { useLiveData } from '@/common/page/useLiveData'
import { usePumpStore } from '@/store/modules/pump'
import { useLoginStore } from '@/store/modules/login'
import type { PumpTask } from '@/store/records/siteTask'
import { DebugLog } from '@/util/debugLog'
import { LocalStore } from '@/util/localStore'
import { fetchTripStatistics, type TripStatistics } from '../duty/tripStatistics'

interface CrewTask extends PumpTask {
  /** Names of the pumpmen, with a mark for the one on duty. */
  pumpmansDisp: string
}

type LivePumpWork = ReturnType<typeof useLiveData<readonly CrewTask[]>> & {
  statistics: Readonly<ShallowRef<TripStatistics | undefined>>
  selectedTask: ComputedRef<CrewTask | undefined>
  selectTask: (task: CrewTask) => void
  /** Shows who is on duty with a pump car, immediately after the server has accepted the change. */
  showDuty: (pumpCarID: string, pumpmanID?: string) => void
}

/** The user's running pump tasks, newest first, and the statistics of this month and today. */
export function usePumpWork(): LivePumpWork {
  const statistics = useDailyCachedRef<TripStatistics>('pump statistics')
  const refreshPlant = usePlantRefresh()

  const live = useLiveData<readonly CrewTask[]>(
    async () => {
      const query = { id: useLoginStore().getUserId, data: { sort: '-createTime' } }
      const tasks = usePumpStore().fetchMyExecutingPumpTasks(query)
      refreshPlant()
      fetchTripStatistics('pumpman').then((loaded) => (statistics.value = loaded), DebugLog.log)
      const { data } = await tasks
      return data.map((task) => ({ ...task, pumpmansDisp: formatCrew(task) }))
    },
    useCachedRef<readonly CrewTask[]>('pump tasks', untilNextChange('pump:')),
  )

  const selectedID = ref(LocalStore.readJson('activePumpTaskInfo', isTask)?.pumpTaskID)
  const selectedTask = computed(
    () => live.shown.value?.find(({ pumpTaskID }) => pumpTaskID === selectedID.value) ?? live.shown.value?.[0],
  )
  function selectTask(task: CrewTask): void {
    selectedID.value = task.pumpTaskID
    LocalStore.set('activePumpTaskInfo', JSON.stringify(task))
  }
  // The first task is selected automatically. Save it, so that it stays selected when newer tasks arrive.
  watch(selectedTask, (task) => task && selectTask(task))

  function showDuty(pumpCarID: string, pumpCarOnDutyPumpmanID?: string): void {
    live.applyChange((tasks) =>
      tasks.map((task) => {
        if (task.pumpCarID !== pumpCarID) return task
        const changed = { ...task, pumpCarOnDutyPumpmanID }
        return { ...changed, pumpmansDisp: formatCrew(changed) }
      }),
    )
  }

  return { ...live, statistics, selectedTask, selectTask, showDuty }
}

function formatCrew({ pumpmans, pumpCarOnDutyPumpmanID }: PumpTask): string {
  return (pumpmans ?? [])
    .map(({ pumpmanID, pumpmanName = '' }) => `${pumpmanName}${pumpmanID === pumpCarOnDutyPumpmanID ? '(当班)' : ''};`)
    .join('')
}

function isTask(value: unknown): value is Pick<PumpTask, 'pumpTaskID'> {
  return typeof (value as Partial<PumpTask> | null)?.pumpTaskID === 'string'
}
