import type { Order } from '@/store/records/order'
import type { Project } from '@/store/records/project'

interface Worker {
  name: string
  mobileNo?: string
}

const labelOf = ({ name, mobileNo = '' }: Worker) => `${name}(${mobileNo})`

/** Who can be named for the site: the project's people, and those of the order who have left it since. */
export function workerLabels(order: Order, project: Project | undefined): string[] {
  const people = [...(project?.constructionManager ?? []), ...(project?.constructionMember ?? [])].map(labelOf)
  return [...new Set([...people, ...orderWorkers(order)])]
}

export function orderWorkers({ prdTaskWorker }: Order): string[] {
  return (prdTaskWorker ?? []).flatMap(({ memberUser }) => (memberUser ? labelOf(memberUser) : []))
}

/** The contacts behind the labels; whoever is no longer with the project has none. */
export function workerContacts(
  labels: readonly string[],
  { constructionMember, constructionManager }: Project,
): string[] {
  const people = [...(constructionMember ?? []), ...(constructionManager ?? [])]
  return labels.flatMap((label) => people.find((person) => labelOf(person) === label)?.contactID ?? [])
}
