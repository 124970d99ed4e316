import type { Order } from '@/store/records/order'
import type { Project } from '@/store/records/project'

interface Worker {
  name: string
  mobileNo?: string
}

const labelOf = ({ name, mobileNo = '' }: Worker) => `${name}(${mobileNo})`

/** People who can be chosen for the site: those of the project, and those of the order who have since left it. */
export function workerLabels(order: Order, project: Project | undefined): string[] {
  const people = [...(project?.constructionManager ?? []), ...(project?.constructionMember ?? [])].map(labelOf)
  return [...new Set([...people, ...orderWorkers(order)])]
}

export function orderWorkers({ prdTaskWorker }: Order): string[] {
  return (prdTaskWorker ?? []).flatMap(({ memberUser }) => (memberUser ? labelOf(memberUser) : []))
}

/** Contact IDs of the people behind the labels; those who have left the project have none. */
export function workerContacts(
  labels: readonly string[],
  { constructionMember, constructionManager }: Project,
): string[] {
  const people = [...(constructionMember ?? []), ...(constructionManager ?? [])]
  return labels.flatMap((label) => people.find((person) => labelOf(person) === label)?.contactID ?? [])
}
