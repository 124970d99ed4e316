import { useBossStore } from '@/store/modules/boss'
import type { GroupTenant } from '@/store/records/boss'
import { currentScreen } from '@/store/requests/wanted'

let asked: { screen: number; companies: Promise<GroupTenant[]> } | undefined

/** The companies of the group, which the boss's home has asked for; an analysis that is faster asks once itself. */
export function groupCompanies(): Promise<GroupTenant[]> {
  const boss = useBossStore()
  if (boss.getBossAllTenants?.length) return Promise.resolve(boss.getBossAllTenants)
  if (asked?.screen !== currentScreen()) {
    const companies = boss.fetchBossAllTenants({})
    asked = { screen: currentScreen(), companies }
    // After a failure the next chart may try again.
    companies.catch(() => (asked = undefined))
  }
  return asked.companies
}
