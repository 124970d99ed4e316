import { useBusy } from '@/app/useBusy'
import { useScreen } from '@/app/useScreen'
import { openOrderGuide } from '@/common/orders/openOrderGuide'
import { useProjectStore } from '@/store/modules/project'
import type { Project } from '@/store/records/project'
import { forgetPlace } from '@/util/listPlace'

/** A screen on which a salesman chooses the contract of a new order. */
export function useProjectChoice() {
  const projects = useProjectStore()
  projects.setCurProjectInfo(null)
  useScreen({ title: '选择工程', back: true, bottomNav: true })

  /** The lists know little of a contract: the guide needs all of it. */
  async function order({ contractID }: Pick<Project, 'contractID'>): Promise<void> {
    await projects.fetchProjectByOID({ id: contractID })
    openOrderGuide('create', { project: projects.getProjectInfo })
  }

  const { isRunning, run } = useBusy()
  return {
    choose: (project: Project) => run(() => order(project).catch(forgetPlace), project.contractID),
    isOpening: ({ contractID }: Project) => isRunning(contractID),
  }
}

/** What the lists of contracts ask for, besides the page. */
export function projectQuery(keyword: string) {
  return { keyword, sort: '-createTime', select: { projectName: 1, contractNo: 1, customerName: 1 } as const }
}
