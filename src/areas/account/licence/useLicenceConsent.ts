import { ref, watch, type Ref } from 'vue'
import { notify } from '@/store/notify'
import { LocalStore } from '@/util/localStore'

interface LicenceConsent {
  isAgreeLicence: Ref<boolean>
  /** True if the user has never agreed on this device. */
  hasNeverAgreed: boolean
  /** Returns whether the user has agreed. If not, tells them that they have to. */
  checkConsent(): boolean
}

/** Consent to the terms and the privacy policy. It is stored on the device, and all forms share it. */
export function useLicenceConsent(): LicenceConsent {
  const stored = LocalStore.get('isAgreeLicence')
  const isAgreeLicence = ref(stored !== null && stored !== 'false')
  watch(isAgreeLicence, (agreed) => LocalStore.set('isAgreeLicence', agreed), { flush: 'sync' })
  return {
    isAgreeLicence,
    hasNeverAgreed: stored === null,
    checkConsent() {
      if (!isAgreeLicence.value) {
        const text = '请阅读并同意服务协议和隐私政策'
        notify(text)
      }
      return isAgreeLicence.value
    },
  }
}
