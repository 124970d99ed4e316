import { getTenantPlatformTAG } from '@/config/editions'
import { Settings } from '@/config/settings'
import type { AppVm } from '@/store/appBus'
import { endSession } from '@/store/session/endSession'
import { signOutElsewhere } from '@/store/session/followOtherTabs'
import { tell } from '@/store/tell'
import { showTips } from '@/store/requests/tips'
import { Abandoned } from '@/store/requests/waiting'
import { DebugLog } from '@/util/debugLog'
import { LastingRecord } from '@/util/lastingRecord'
import { LocalStore } from '@/util/localStore'
import { callNextFunc } from '../engine'
import type { Flow } from '../types'
import { openTenant } from '../parts/openTenant'
import { ask, handBack, step, type Given } from '../parts/skeleton'

export const funcLoginByPwd = step<'loginByPwd'>({
  async act(root, { phoneNumber, password, unlockCode = '', tid = '' }) {
    const clientInfo = LocalStore.get('deviceUUId')
    const data = { username: phoneNumber, password, vcode: '', unlockCode, tid, clientInfo, ...clientOf(root) }
    await root.fetchAuthToken({ data })
    takeSignIn(root, tid, true)
  },
  onFailure: 'endAndReport',
  reports: false,
})

export const funcLoginByReg = step<'loginByReg'>({
  async act(root, { phoneNumber, regcode = '', tid = '' }) {
    const clientInfo = LocalStore.get('deviceUUId')
    const data = { username: phoneNumber, password: '', vcode: regcode, tid, clientInfo, ...clientOf(root) }
    await root.fetchAuthToken({ data })
    root.setRegcode({ value: regcode })
    takeSignIn(root, tid, false)
  },
  onFailure: 'endAndReport',
  reports: false,
})

/** Signs in as the user of the typed number, but with the debug account's password. */
export const funcLoginDebugModeByPwd = step<'loginDebugModeByPwd'>({
  async act(root, { phoneNumber, password, tid = '' }) {
    const data = { username: Settings.debugAccount, password, vcode: '', tid, testusername: phoneNumber }
    await root.fetchDebugModeAuthToken({ data })
    takeSignIn(root, tid, true)
  },
  onFailure: 'endAndReport',
  reports: false,
})

function clientOf(root: AppVm) {
  return { clientType: 'APP', platform: getTenantPlatformTAG(root.getPlatform()) }
}

function takeSignIn(root: AppVm, tid: string, byPassword: boolean): void {
  root.setIsPwd({ value: byPassword })
  root.setUserTenantID({ value: tid })
}

/** With several plants, the user chooses one. With one or none, the screen is told which, and starts the next flow. */
export async function funcJudgeTenant(root: AppVm, flow?: Flow): Promise<void> {
  const params: Given<'judgeTenant'> = ask(flow)
  const { phoneNumber = '', password = '', regcode = '' } = params
  const tenants = root.getUserTenants() ?? []
  root.setPassword({ value: password })
  if (tenants.length > 1) {
    root.setPhoneNumber({ value: phoneNumber })
    root.setRegcode({ value: regcode })
    root.openRoute('changetenantforlogin')
    return callNextFunc(root, flow)
  }
  const [tenant] = tenants
  if (!tenant) params.noTenantFlag = true
  else {
    const outcome = await openTenant(tenant)
    if (outcome === 'open') params.oneTenantFlag = true
    // Without a plant that opens, a reload must not let the user in either.
    if (outcome === 'refused') endSession()
  }
  handBack(flow)
  return callNextFunc(root, flow)
}

export const funcChangeTenant = step<'changeTenant'>({
  async act(root, { tid = '' }) {
    const data = { tid, ...clientOf(root) }
    await root.changeTenant({ data })
    root.setUserTenantID({ value: tid })
  },
  onFailure: 'end',
})

export const funcRefreshToken = step<'refreshToken'>({
  async act(root, { tid = '' }) {
    const data = { tid, ...clientOf(root) }
    await root.refreshAuthToken({ data })
    root.setUserTenantID({ value: tid })
  },
  onFailure: 'end',
})

/** Signs a user without rights out again. */
export async function funcFetchAuthInfo(root: AppVm, flow?: Flow): Promise<void> {
  ask(flow)
  try {
    await root.fetchAuthInfo()
  } catch (error) {
    if (error instanceof Abandoned) throw error
    return
  }
  handBack(flow)
  if (!root.getUserRoleRights()?.length) {
    showTips(root, { type: 'localError', prefix: 'login:', text: 'no rights or no roles' })
    return endSession()
  }
  tell('登录成功', 'success')
  return callNextFunc(root, flow)
}

export function funcLogout(root: AppVm, flow?: Flow): Promise<void> {
  ask(flow)
  const account = root.getAccountInfo()?.accountOID
  endSession()
  // What his other tabs keep for him comes after what goes here.
  void LastingRecord.remove()
    .catch(DebugLog.log)
    .then(() => signOutElsewhere(account))
  tell('登出成功', 'success')
  return callNextFunc(root, flow)
}
