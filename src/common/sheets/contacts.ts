import type { UserInfo } from '@/store/modules/login'
import { useRmcmanufacturerStore, type TenantInfo } from '@/store/modules/rmcmanufacturer'
import type { Order } from '@/store/records/order'

/** Somebody to call about a record. */
export interface Contact {
  name: string
  /** What he is to the record, such as "司机". */
  role: string
  mobileNo?: string
}

/** Who plans the trucks today, at the user's plant or another. */
export function dutyScheduler(plant: TenantInfo | undefined = useRmcmanufacturerStore().getRmcmanufacturer): Contact[] {
  return plant ? [{ name: plant.tenantName, role: '值班调度', mobileNo: plant.schedulerTel }] : []
}

/** One entry a number, at the place of the first and in the words of the last; who has none cannot be called. */
export function callable(people: readonly Contact[]): Contact[] {
  const byNumber = new Map(people.map((person) => [person.mobileNo, person]))
  return [...byNumber.values()].filter((person) => person.mobileNo)
}

/** Who answers for the site of an order; nobody calls himself. */
export function siteContacts(
  { constructionManager, prdTaskWorker }: Order,
  me: Pick<UserInfo, 'mobileNo'> | undefined,
): Contact[] {
  const managers = (constructionManager ?? []).flatMap(({ managerUser }) => managerUser ?? [])
  const workers = (prdTaskWorker ?? []).flatMap(({ memberUser }) => memberUser ?? [])
  return [
    ...managers.map((person) => ({ ...person, role: '施工经理' })),
    ...workers.map((person) => ({ ...person, role: '施工员' })),
  ].filter(({ mobileNo }) => mobileNo !== me?.mobileNo)
}
