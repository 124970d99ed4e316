import { LocalStore } from '@/util/localStore'
import { AppBus } from './appBus'
import type { AccountToken } from './modules/login'

/** What signs in again at the next start. */
interface KeptSignIn {
  token: string
  expire: string
  /** Empty for an account without a plant. */
  tid: string | null
}

/** All tabs of a browser share one storage: somebody else's sign-in stays in it, unless this one is `new`. */
export function keepSignIn(account: AccountToken, plant: { tid: string; tname: string }, isNew = false): void {
  if (!isNew && isOthers()) return
  LocalStore.set('accountOID', account.accountOID)
  LocalStore.set('expire', account.expire)
  LocalStore.set('token', account.token)
  LocalStore.set('tid', plant.tid)
  LocalStore.set('tname', plant.tname)
}

/** Whether the storage keeps the sign-in of somebody who uses another tab. */
export function isOthers(): boolean {
  const account = ownAccount()
  const owner = LocalStore.get('accountOID')
  return Boolean(account && owner && owner !== account.accountOID)
}

/** The sign-in of who uses this tab, as far as any tab has renewed it; at the start it is the one that is kept. */
export function ownSignIn(): KeptSignIn {
  const account = ownAccount()
  const token = LocalStore.get('token')
  if (account && (!token || isOthers())) return { ...account, tid: AppBus.vm.getUserTenantID() }
  return { token: token ?? '', expire: LocalStore.get('expire') ?? '', tid: LocalStore.get('tid') }
}

export function ownAccount(): AccountToken | undefined {
  const { vm } = AppBus
  // As long as the login page stands alone, nobody is signed in.
  return 'getAccountInfo' in vm ? vm.getAccountInfo() : undefined
}
