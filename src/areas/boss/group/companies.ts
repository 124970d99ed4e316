import { useBossStore } from '@/store/modules/boss'
import type { GroupTenant } from '@/store/records/boss'
import { currentScreen } from '@/store/requests/waiting'

let asked: { screen: number; companies: Promise<GroupTenant[]> } | undefined

/** The companies of the group. The boss's home loads them; a screen that opens before that asks once. */
export function groupCompanies(): Promise<GroupTenant[]> {
  const boss = useBossStore()
  if (boss.getBossAllTenants?.length) return Promise.resolve(boss.getBossAllTenants)
  if (asked?.screen !== currentScreen()) {
    const companies = boss.fetchBossAllTenants({})
    asked = { screen: currentScreen(), companies }
    // After a failure the next chart asks again.
    companies.catch(() => (asked = undefined))
  }
  return asked.companies
}
