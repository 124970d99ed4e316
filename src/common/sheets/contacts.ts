import type { TenantInfo } from '@/store/modules/rmcmanufacturer'

/** Somebody to call about a record. */
export interface Contact {
  name: string
  /** What he is to the record, such as "司机". */
  role: string
  mobileNo?: string
}

/** Who plans the trucks today. */
export function dutyScheduler(plant: TenantInfo | undefined): Contact[] {
  return plant ? [{ name: plant.tenantName, role: '值班调度', mobileNo: plant.schedulerTel }] : []
}

/** One entry a number, at the place of the first and in the words of the last; who has none cannot be called. */
export function callable(people: readonly Contact[]): Contact[] {
  const byNumber = new Map(people.map((person) => [person.mobileNo, person]))
  return [...byNumber.values()].filter((person) => person.mobileNo)
}
