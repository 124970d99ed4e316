import type { RoleGroupName } from '@/config/roles/roleGroups'
import type { ButtonTitle, StateButton } from '@/config/vocabulary/bottomButtons'
import { useLoginStore } from '@/store/modules/login'

const CREW_ACTIONS: readonly ButtonTitle[] = ['开始任务', '泵送就绪', '完成任务', '接管完成']

/** Returns the buttons of a task. Only its crew can start or finish it. Dispatchers open tasks to read about them. */
export function getTaskButtons(
  crew: RoleGroupName,
  buttons: readonly StateButton[] | undefined,
): readonly StateButton[] | undefined {
  const isCrew = useLoginStore().getUserRoleGroup?.name === crew
  return isCrew ? buttons : buttons?.filter(({ title }) => !CREW_ACTIONS.includes(title))
}
