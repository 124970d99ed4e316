import { getTenantPlatformTAG } from '@/config/editions'
import { Settings } from '@/config/settings'
import type { AppVm } from '@/store/appBus'
import { endSession } from '@/store/session/endSession'
import { signOutOtherTabs } from '@/store/session/syncWithOtherTabs'
import { notify } from '@/store/notify'
import { Abandoned } from '@/store/requests/context'
import { RequestError } from '@/store/requests/requestError'
import { DebugLog } from '@/util/debugLog'
import { DraftStorage } from '@/util/draftStorage'
import { LocalStore } from '@/util/localStore'
import { callNextFunc } from '../engine'
import type { Flow } from '../types'
import { prepareTenant } from '../parts/prepareTenant'
import { readInput, returnResult, step, type StepContext } from '../parts/step'

export const funcLoginByPwd = step<'loginByPwd'>({
  async run(root, { phoneNumber, password, unlockCode = '', tid = '' }) {
    const clientInfo = LocalStore.get('deviceUUId')
    const data = { username: phoneNumber, password, vcode: '', unlockCode, tid, clientInfo, ...getClientFields(root) }
    await root.fetchAuthToken({ data })
    applySignIn(root, tid, true)
  },
  onFailure: 'endWithResult',
  returnsResult: false,
})

export const funcLoginByReg = step<'loginByReg'>({
  async run(root, { phoneNumber, regcode = '', tid = '' }) {
    const clientInfo = LocalStore.get('deviceUUId')
    const data = { username: phoneNumber, password: '', vcode: regcode, tid, clientInfo, ...getClientFields(root) }
    await root.fetchAuthToken({ data })
    root.setRegcode({ value: regcode })
    applySignIn(root, tid, false)
  },
  onFailure: 'endWithResult',
  returnsResult: false,
})

/** Signs in as the user with the entered phone number, but with the debug account's password. */
export const funcLoginDebugModeByPwd = step<'loginDebugModeByPwd'>({
  async run(root, { phoneNumber, password, tid = '' }) {
    const data = { username: Settings.debugAccount, password, vcode: '', tid, testusername: phoneNumber }
    await root.fetchDebugModeAuthToken({ data })
    applySignIn(root, tid, true)
  },
  onFailure: 'endWithResult',
  returnsResult: false,
})

function getClientFields(root: AppVm) {
  return { clientType: 'APP', platform: getTenantPlatformTAG(root.getPlatform()) }
}

function applySignIn(root: AppVm, tid: string, byPassword: boolean): void {
  root.setIsPwd({ value: byPassword })
  root.setUserTenantID({ value: tid })
}

/**
 * If the account has several plants, lets the user choose one. Otherwise, tells the screen whether there is one or
 * none, and the screen starts the next flow.
 */
export async function funcJudgeTenant(root: AppVm, flow?: Flow): Promise<void> {
  const params: StepContext<'judgeTenant'> = readInput(flow)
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
    const outcome = await prepareTenant(tenant)
    if (outcome === 'ready') params.oneTenantFlag = true
    // The app can't open the plant, so end the session. Otherwise a reload would let the user in.
    if (outcome === 'refused') endSession()
  }
  returnResult(flow)
  return callNextFunc(root, flow)
}

export const funcChangeTenant = step<'changeTenant'>({
  async run(root, { tid = '' }) {
    const data = { tid, ...getClientFields(root) }
    await root.changeTenant({ data })
    root.setUserTenantID({ value: tid })
  },
  onFailure: 'end',
})

export const funcRefreshToken = step<'refreshToken'>({
  async run(root, { tid = '' }) {
    const data = { tid, ...getClientFields(root) }
    await root.refreshAuthToken({ data })
    root.setUserTenantID({ value: tid })
  },
  onFailure: 'end',
})

/** Loads the user's rights, and signs out users without any. */
export async function funcFetchAuthInfo(root: AppVm, flow?: Flow): Promise<void> {
  const params = readInput(flow)
  try {
    await root.fetchAuthInfo()
  } catch (error) {
    if (error instanceof Abandoned) throw error
    if (error instanceof RequestError) params.failure = error
    return
  }
  returnResult(flow)
  if (!root.getUserRoleRights()?.length) return endSession('no rights or no roles')
  notify('登录成功', 'success')
  return callNextFunc(root, flow)
}

export function funcLogout(root: AppVm, flow?: Flow): Promise<void> {
  readInput(flow)
  const account = root.getAccountInfo()?.accountOID
  endSession()
  // Delete the draft before signing out the user's other tabs, because these save their own drafts at that moment.
  void DraftStorage.remove()
    .catch(DebugLog.log)
    .then(() => signOutOtherTabs(account))
  notify('登出成功', 'success')
  return callNextFunc(root, flow)
}
