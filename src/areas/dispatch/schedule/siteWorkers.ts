import type { Order } from '@/store/records/order'
import type { Project } from '@/store/records/project'

interface Worker {
  name: string
  mobileNo?: string
}

const labelOf = ({ name, mobileNo = '' }: Worker) => `${name}(${mobileNo})`

/** Returns the labels of the project's workers, and of the order's workers who have since left the project. */
export function workerLabels(order: Order, project: Project | undefined): string[] {
  const workers = [...(project?.constructionManager ?? []), ...(project?.constructionMember ?? [])].map(labelOf)
  return [...new Set([...workers, ...orderWorkerLabels(order)])]
}

export function orderWorkerLabels({ prdTaskWorker }: Order): string[] {
  return (prdTaskWorker ?? []).flatMap(({ memberUser }) => (memberUser ? labelOf(memberUser) : []))
}

/** Returns the contact IDs of the workers with these labels. Workers who have left the project have none. */
export function workerContacts(
  labels: readonly string[],
  { constructionMember, constructionManager }: Project,
): string[] {
  const workers = [...(constructionMember ?? []), ...(constructionManager ?? [])]
  return labels.flatMap((label) => workers.find((person) => labelOf(person) === label)?.contactID ?? [])
}
