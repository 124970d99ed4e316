import { useStatisschedulerStore } from '@/store/modules/statisscheduler'

/** What a list groups its figures by. */
export type Owner = 'project' | 'customer'

export interface OwnerName {
  name: string
  contractNo?: string
}

type Ask = (ids: readonly string[], signal?: AbortSignal) => Promise<(readonly [id: string, name: OwnerName])[]>

const ask: Record<Owner, Ask> = {
  async project(contractID, signal) {
    const query = { limit: -1, filter: { contractID } }
    const { data } = await useStatisschedulerStore().batchFetchProjectsByOIDs({ data: query, signal })
    return data.map((project) => [project.contractID, { name: project.projectName, contractNo: project.contractNo }])
  },
  async customer(customerID, signal) {
    const query = { limit: -1, filter: { customerID } }
    const { data } = await useStatisschedulerStore().batchFetchCustomersByOIDs({ data: query, signal })
    return data.map((customer) => [customer.customerID, customer])
  },
}

/** More ids would make the address too long. */
const BLOCK = 100

/** Adds the names that are still unknown. */
export async function learnNames(
  names: Map<string, OwnerName>,
  owner: Owner,
  ids: readonly string[],
  signal?: AbortSignal,
): Promise<void> {
  const unknown = [...new Set(ids)].filter((id) => !names.has(id))
  const blocks = []
  while (unknown.length) blocks.push(unknown.splice(0, BLOCK))
  const found = await Promise.all(blocks.map((block) => ask[owner](block, signal)))
  for (const [id, name] of found.flat()) names.set(id, name)
}
