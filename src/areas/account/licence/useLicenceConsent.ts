import { ref, watch, type Ref } from 'vue'
import { notify } from '@/store/notify'
import { LocalStore } from '@/util/localStore'

interface LicenceConsent {
  isAgreeLicence: Ref<boolean>
  /** Nobody has answered on this phone yet. */
  hasNoServiceResponse: boolean
  /** Returns whether the user has agreed; if not, tells him that he has to. */
  checkConsent(): boolean
}

/** Consent to the terms and the privacy policy. The phone keeps one answer, which all forms share. */
export function useLicenceConsent(): LicenceConsent {
  const stored = LocalStore.get('isAgreeLicence')
  const isAgreeLicence = ref(stored !== null && stored !== 'false')
  watch(isAgreeLicence, (agreed) => LocalStore.set('isAgreeLicence', agreed), { flush: 'sync' })
  return {
    isAgreeLicence,
    hasNoServiceResponse: stored === null,
    checkConsent() {
      if (!isAgreeLicence.value) {
        const text = '请阅读并同意服务协议和隐私政策'
        notify(text)
      }
      return isAgreeLicence.value
    },
  }
}
