import { ref, type Ref } from 'vue'
import { FlowTable } from '@/flow/flowTable'
import { runFlow } from '@/flow/runFlow'
import type { Flow, StepParams } from '@/flow/types'
import { useBusy } from '@/app/useBusy'
import { LocalStore } from '@/util/localStore'
import { newIdentifyCode } from './captcha'

interface SignIn {
  busy: Readonly<Ref<boolean>>
  /** A password was refused: from now on the picture code is asked for, too. */
  isFail: Ref<boolean>
  /** The account is locked: its unlock code is asked for. */
  isUnlockCode: Ref<boolean>
  identifyCode: Ref<string>
  signIn(template: Readonly<Flow>): Promise<void>
}

/** The way from what was typed to the user's first screen; it frees the form however it ends. */
export function useSignIn(typed: () => StepParams): SignIn {
  const { busy, run } = useBusy()
  const isFail = ref(false)
  const isUnlockCode = ref(false)
  const identifyCode = ref('')
  LocalStore.set('isUnlockCode', '')

  async function signIn(template: Readonly<Flow>): Promise<void> {
    const { stoppedAt, found } = await runFlow(template, () => ({ ...typed(), tid: LocalStore.get('tid') ?? '' }))
    if (stoppedAt) askForMore()
    else if (found.oneTenantFlag) await runFlow(FlowTable.common.initAfterLogin)
    else if (found.noTenantFlag) await runFlow(FlowTable.common.initAfterAccountLogin)
  }

  function askForMore(): void {
    isFail.value = true
    if (LocalStore.get('isUnlockCode')?.includes('been locked')) isUnlockCode.value = true
    identifyCode.value = newIdentifyCode()
  }

  return { busy, isFail, isUnlockCode, identifyCode, signIn: (template) => run(() => signIn(template)) }
}
