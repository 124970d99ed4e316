import { useLoginStore } from '@/store/modules/login'

/** Returns the title of a home page. For people who work for several plants, this is the name of the current one. */
export function getHomeTitle(): string {
  const { getUserTenants = [], getUserTenantName } = useLoginStore()
  return (getUserTenants.length > 1 && getUserTenantName) || '首页'
}
