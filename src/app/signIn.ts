import { ApiEndpoints } from '@/config/endpoints'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import type { SignInInput } from '@/flow/types'
import { ownAccount, ownSignIn } from '@/store/session/keptSignIn'
import { requestFlat } from '@/store/requests/request'
import { enterClient } from './checkSignIn'

const flows = {
  password: FlowTable.common.loginByPwdAndJudgeTenant,
  code: FlowTable.common.loginByRegAndJudgeTenant,
  test: FlowTable.common.loginDebugModeByPwdAndJudgeTenant,
}

export type SignInWay = keyof typeof flows

/** Signs in and opens the user's first screen; false when the server refused what was typed. */
export async function signIn(way: SignInWay, typed: SignInInput): Promise<boolean> {
  // If nobody is signed in here, a kept sign-in belongs to another tab.
  const tid = (ownAccount() && ownSignIn().tid) ?? ''
  const given = () => ({ ...typed, tid })
  const { stoppedAt, found } = await runFlow(flows[way], {
    loginByPwd: given,
    loginByReg: given,
    loginDebugModeByPwd: given,
    judgeTenant: given,
  })
  if (stoppedAt) return false
  if (found.oneTenantFlag) await enterClient(FlowTable.common.initAfterLogin)
  else if (found.noTenantFlag) await enterClient(FlowTable.common.initAfterAccountLogin)
  return true
}

/** Sends a code to a number that has an account. */
export function sendVcode(mobileNo: string): Promise<unknown> {
  return requestFlat(
    { data: { mobileNo } },
    { url: ApiEndpoints.AUTH_VCODE_URL, method: 'post', prefix: 'vcode:', authorized: false, tip: false },
  )
}
