import { ApiEndpoints } from '@/config/endpoints'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import type { SignInInput } from '@/flow/types'
import { getSignedInAccount, getSignIn } from '@/store/session/savedSignIn'
import { requestRaw } from '@/store/requests/request'
import { openFirstScreen } from './checkSignIn'

const flows = {
  password: FlowTable.common.loginByPwdAndJudgeTenant,
  code: FlowTable.common.loginByRegAndJudgeTenant,
  test: FlowTable.common.loginDebugModeByPwdAndJudgeTenant,
}

export type SignInMethod = keyof typeof flows

/**
 * Signs in and opens the user's first screen, or the choice of plants if the account has several. Resolves to whether
 * the service has accepted the sign-in. Even then, the user may have no access to their plant.
 */
export async function signIn(method: SignInMethod, input: SignInInput): Promise<boolean> {
  // Without a signed-in user in this tab, the saved plant belongs to the session of another tab, so don't use it.
  const tid = (getSignedInAccount() && getSignIn().tid) ?? ''
  const getInput = () => ({ ...input, tid })
  const { stoppedAt, results } = await runFlow(flows[method], {
    loginByPwd: getInput,
    loginByReg: getInput,
    loginDebugModeByPwd: getInput,
    judgeTenant: getInput,
  })
  if (stoppedAt) return false
  if (results.oneTenantFlag) await openFirstScreen(FlowTable.common.initAfterLogin)
  else if (results.noTenantFlag) await openFirstScreen(FlowTable.common.initAfterAccountLogin)
  return true
}

/** Sends an SMS code to a phone number that has an account. */
export function sendVcode(mobileNo: string): Promise<unknown> {
  return requestRaw(
    { data: { mobileNo } },
    {
      url: ApiEndpoints.AUTH_VCODE_URL,
      method: 'post',
      prefix: 'vcode:',
      authorized: false,
      affectsRecords: false,
      sendsInput: false,
      tip: false,
    },
  )
}
