import type { Order } from '@/store/records/order'
import type { Project } from '@/store/records/project'

interface Worker {
  name: string
  mobileNo?: string
}

const labelOf = ({ name, mobileNo = '' }: Worker) => `${name}(${mobileNo})`

/** Workers who can be selected: those of the project, and those of the order who have since left the project. */
export function workerLabels(order: Order, project: Project | undefined): string[] {
  const people = [...(project?.constructionManager ?? []), ...(project?.constructionMember ?? [])].map(labelOf)
  return [...new Set([...people, ...orderWorkers(order)])]
}

export function orderWorkers({ prdTaskWorker }: Order): string[] {
  return (prdTaskWorker ?? []).flatMap(({ memberUser }) => (memberUser ? labelOf(memberUser) : []))
}

/** Contact IDs of the workers with these labels. Leaves out workers who have left the project and have no ID. */
export function workerContacts(
  labels: readonly string[],
  { constructionMember, constructionManager }: Project,
): string[] {
  const people = [...(constructionMember ?? []), ...(constructionManager ?? [])]
  return labels.flatMap((label) => people.find((person) => labelOf(person) === label)?.contactID ?? [])
}
