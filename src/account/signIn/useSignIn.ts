import { ref, type Ref } from 'vue'
import { needClient } from '@/app/loadAnew'
import { arrived } from '@/app/navigation'
import type { SignInWay } from '@/app/signIn'
import { useBusy } from '@/app/useBusy'
import type { StepParams } from '@/flow/types'
import { LocalStore } from '@/util/localStore'
import { newIdentifyCode } from './captcha'

interface SignIn {
  /** Until the first screen stands, or the form is the user's again. */
  busy: Readonly<Ref<boolean>>
  /** A password was refused: from now on the picture code is asked for, too. */
  isFail: Ref<boolean>
  /** The account is locked: its unlock code is asked for. */
  isUnlockCode: Ref<boolean>
  identifyCode: Ref<string>
  signIn(way: SignInWay): Promise<void>
}

/** The way from what was typed to the user's first screen; `forget` takes it away when it led nowhere after all. */
export function useSignIn(typed: () => StepParams, forget: () => void): SignIn {
  const { busy, run } = useBusy()
  const isFail = ref(false)
  const isUnlockCode = ref(false)
  const identifyCode = ref('')
  LocalStore.set('isUnlockCode', '')

  async function signIn(way: SignInWay): Promise<void> {
    const client = await needClient()
    const accepted = await client.signIn(way, typed())
    await arrived()
    if (accepted) forget()
    else if (way !== 'code') askForMore()
  }

  function askForMore(): void {
    isFail.value = true
    if (LocalStore.get('isUnlockCode')?.includes('been locked')) isUnlockCode.value = true
    identifyCode.value = newIdentifyCode()
  }

  return { busy, isFail, isUnlockCode, identifyCode, signIn: (way) => run(() => signIn(way)) }
}
