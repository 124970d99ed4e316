import { useBusy } from '@/app/useBusy'
import { useScreen } from '@/app/useScreen'
import type { PagedList } from '@/common/list/usePagedList'
import { openOrderGuide } from '@/common/orders/openOrderGuide'
import { LoadState } from '@/common/page/loadState'
import { useProjectStore } from '@/store/modules/project'
import type { Project } from '@/store/records/project'

/** Sets up a screen on which a salesman chooses the project for a new order. */
export function useProjectChoice() {
  const projects = useProjectStore()
  projects.setCurProjectInfo(null)
  useScreen({ title: '选择工程', back: true, bottomNav: true })

  /** Loads the complete project first, because the lists lack fields that the guide needs. */
  async function startOrder({ contractID }: Pick<Project, 'contractID'>): Promise<void> {
    await projects.fetchProjectByOID({ id: contractID })
    openOrderGuide('create', { project: projects.getProjectInfo })
  }

  const { isRunning, run } = useBusy()
  return {
    choose: (project: Project) => run(() => startOrder(project), project.contractID),
    isOpening: ({ contractID }: Project) => isRunning(contractID),
  }
}

/** Returns the query for a list of projects. `usePagedList` adds the paging. */
export function projectQuery(keyword: string) {
  return { keyword, sort: '-createTime', select: { projectName: 1, contractNo: 1, customerName: 1 } as const }
}

/** Returns the heading of the results with their number, or with a dash until they have loaded. */
export function resultTitle({ rows, state }: Pick<PagedList<Project, never>, 'rows' | 'state'>): string {
  const emptyCount = state === LoadState.finished ? 0 : '–'
  return `搜索结果(${rows.length ? useProjectStore().getProjectsTotalCount : emptyCount})`
}
