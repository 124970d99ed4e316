import type { UserInfo } from '@/store/records/account'
import { useRmcmanufacturerStore } from '@/store/modules/rmcmanufacturer'
import type { Order } from '@/store/records/order'
import type { TenantInfo } from '@/store/records/plant'

/** A person whom the user can call about a record. */
export interface Contact {
  name: string
  /** The person's role in the record, such as "司机". */
  role: string
  mobileNo?: string
}

/**
 * Returns the dispatcher on duty at a plant, by default at the user's own. The contact has the plant's name. Returns an
 * empty list until the plant has loaded.
 */
export function dutyScheduler(plant: TenantInfo | undefined = useRmcmanufacturerStore().getRmcmanufacturer): Contact[] {
  return plant ? [{ name: plant.tenantName, role: '值班调度', mobileNo: plant.schedulerTel }] : []
}

/**
 * Returns the people with a phone number. If several have the same number, the result contains only the last of them,
 * at the position of the first.
 */
export function getCallableContacts(people: readonly Contact[]): Contact[] {
  const byNumber = new Map(people.map((person) => [person.mobileNo, person]))
  return [...byNumber.values()].filter((person) => person.mobileNo)
}

/** Returns the people responsible for an order's site, except the user. */
export function siteContacts(
  { constructionManager, prdTaskWorker }: Order,
  user: Pick<UserInfo, 'mobileNo'> | undefined,
): Contact[] {
  const managers = (constructionManager ?? []).flatMap(({ managerUser }) => managerUser ?? [])
  const workers = (prdTaskWorker ?? []).flatMap(({ memberUser }) => memberUser ?? [])
  return [
    ...managers.map((person) => ({ ...person, role: '施工经理' })),
    ...workers.map((person) => ({ ...person, role: '施工员' })),
  ].filter(({ mobileNo }) => mobileNo !== user?.mobileNo)
}
