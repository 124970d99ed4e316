import { useStatisschedulerStore } from '@/store/modules/statisscheduler'
import { requestInBatches } from '@/store/requests/query'

/** The kind of record by which a list groups its values. */
export type GroupBy = 'project' | 'customer'

export interface GroupName {
  name: string
  contractNo?: string
}

type FetchNames = (ids: readonly string[], signal?: AbortSignal) => Promise<(readonly [id: string, name: GroupName])[]>

const fetchNames: Record<GroupBy, FetchNames> = {
  async project(contractIDs, signal) {
    const query = { limit: -1, filter: { contractID: contractIDs } }
    const { data } = await useStatisschedulerStore().batchFetchProjectsByOIDs({ data: query, signal })
    return data.map((project) => [project.contractID, { name: project.projectName, contractNo: project.contractNo }])
  },
  async customer(customerIDs, signal) {
    const query = { limit: -1, filter: { customerID: customerIDs } }
    const { data } = await useStatisschedulerStore().batchFetchCustomersByOIDs({ data: query, signal })
    return data.map((customer) => [customer.customerID, customer])
  },
}

/** Loads the names of those `ids` that `names` doesn't contain yet, and adds them. */
export async function loadMissingNames(
  names: Map<string, GroupName>,
  groupBy: GroupBy,
  ids: readonly string[],
  signal?: AbortSignal,
): Promise<void> {
  const missing = [...new Set(ids)].filter((id) => !names.has(id))
  for (const [id, name] of await requestInBatches(missing, (batch) => fetchNames[groupBy](batch, signal)))
    names.set(id, name)
}
