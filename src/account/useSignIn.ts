import { ref, type Ref } from 'vue'
import { EventNames } from '@/flow/eventNames'
import { FlowTable } from '@/flow/flowTable'
import type { Flow, StepParams } from '@/flow/types'
import { useFlow } from '@/flow/useFlow'
import { LocalStore } from '@/util/localStore'
import { newIdentifyCode } from './captcha'

interface SignIn {
  busy: Ref<boolean>
  /** A password was refused: from now on the picture code is asked for, too. */
  isFail: Ref<boolean>
  /** The account is locked: its unlock code is asked for. */
  isUnlockCode: Ref<boolean>
  identifyCode: Ref<string>
  signIn(template: Readonly<Flow>): Promise<void>
}

/** The way from what was typed to the user's first screen; it frees the form however it ends. */
export function useSignIn(typed: () => StepParams): SignIn {
  const busy = ref(false)
  const isFail = ref(false)
  const isUnlockCode = ref(false)
  const identifyCode = ref('')
  LocalStore.set('isUnlockCode', '')

  const params = () => ({ ...typed(), tid: LocalStore.get('tid') ?? '' })

  function askForMore(): void {
    isFail.value = true
    if (LocalStore.get('isUnlockCode')?.includes('been locked')) isUnlockCode.value = true
    identifyCode.value = newIdentifyCode()
  }

  const flow = useFlow({
    params: {
      [EventNames.eLoginByPwd]: params,
      [EventNames.eLoginDebugModeByPwd]: params,
      [EventNames.eLoginByReg]: params,
      [EventNames.eJudgeTenant]: params,
    },
    results: {
      [EventNames.eLoginByPwd]: askForMore,
      [EventNames.eLoginDebugModeByPwd]: askForMore,
      [EventNames.eFetchAuthInfo]: () => (busy.value = false),
      [EventNames.eJudgeTenant]({ oneTenantFlag, noTenantFlag }) {
        if (oneTenantFlag) return flow.start(FlowTable.common.initAfterLogin)
        if (noTenantFlag) return flow.start(FlowTable.common.initAfterAccountLogin)
      },
    },
  })

  return {
    busy,
    isFail,
    isUnlockCode,
    identifyCode,
    async signIn(template) {
      busy.value = true
      await flow.start(template)
      busy.value = false
    },
  }
}
