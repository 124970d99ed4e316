import { ref, type Ref } from 'vue'
import { needClient } from '@/app/loadAnew'
import { arrived } from '@/app/navigation'
import type { SignInWay } from '@/app/signIn'
import { useBusy } from '@/app/useBusy'
import type { SignInInput } from '@/flow/types'
import { LocalStore } from '@/util/localStore'
import { newIdentifyCode } from './captcha'

interface SignIn {
  /** True until the first screen is open, or the user can try again. */
  busy: Readonly<Ref<boolean>>
  /** A password was refused, so the form also asks for the code in the picture. */
  isFail: Ref<boolean>
  /** The account is locked, so the form asks for its unlock code. */
  isUnlockCode: Ref<boolean>
  identifyCode: Ref<string>
  signIn(way: SignInWay): Promise<void>
}

/** Signs in and opens the first screen. `forget` clears the secrets, in case that screen cannot be opened. */
export function useSignIn(typed: () => SignInInput, forget: () => void): SignIn {
  const { busy, run } = useBusy()
  const isFail = ref(false)
  const isUnlockCode = ref(false)
  const identifyCode = ref('')
  LocalStore.set('isUnlockCode', '')

  async function signIn(way: SignInWay): Promise<void> {
    const client = await needClient()
    LocalStore.set('isUnlockCode', '')
    const accepted = await client.signIn(way, typed())
    await arrived()
    if (accepted) forget()
    else if (way !== 'code') askForMore()
  }

  function askForMore(): void {
    const refusal = LocalStore.get('isUnlockCode')
    // On a dead line, nobody has refused the password.
    if (!refusal) return
    isFail.value = true
    if (refusal.includes('been locked')) isUnlockCode.value = true
    identifyCode.value = newIdentifyCode()
  }

  return { busy, isFail, isUnlockCode, identifyCode, signIn: (way) => run(() => signIn(way)) }
}
