import { ref, type Ref } from 'vue'
import { loadFullAppOrReload } from '@/app/reloadApp'
import { waitForNavigation } from '@/app/navigation'
import type { SignInMethod } from '@/app/signIn'
import { useBusy } from '@/app/useBusy'
import type { SignInInput } from '@/flow/types'
import { LocalStore } from '@/util/localStore'
import { newIdentifyCode } from './captcha'

interface SignIn {
  /** True while signing in, until the first screen is open. */
  busy: Readonly<Ref<boolean>>
  /** True after a rejected password. The form then also asks for the code in the picture. */
  isFail: Ref<boolean>
  /** True if the account is locked. The form then asks for the unlock code. */
  isUnlockCode: Ref<boolean>
  identifyCode: Ref<string>
  signIn(method: SignInMethod): Promise<void>
}

/** Signs in and opens the first screen. `clearSecrets` clears the passwords and codes in the form. */
export function useSignIn(getInput: () => SignInInput, clearSecrets: () => void): SignIn {
  const { busy, run } = useBusy()
  const isFail = ref(false)
  const isUnlockCode = ref(false)
  const identifyCode = ref('')
  LocalStore.set('isUnlockCode', '')

  async function signIn(method: SignInMethod): Promise<void> {
    const fullApp = await loadFullAppOrReload()
    LocalStore.set('isUnlockCode', '')
    const accepted = await fullApp.signIn(method, getInput())
    await waitForNavigation()
    if (accepted) clearSecrets()
    else if (method !== 'code') showExtraFields()
  }

  function showExtraFields(): void {
    // `showTips` stores the server's message here. Without a message, the server has not rejected the password.
    const refusal = LocalStore.get('isUnlockCode')
    if (!refusal) return
    isFail.value = true
    if (refusal.includes('been locked')) isUnlockCode.value = true
    identifyCode.value = newIdentifyCode()
  }

  return { busy, isFail, isUnlockCode, identifyCode, signIn: (method) => run(() => signIn(method)) }
}
