import type { ScreenNavigation } from '@/app/useScreen'
import { useLoginStore } from '@/store/modules/login'
import { showAlert } from '@/ui/alert'

/** Leads an applicant back to his own page, or to the login page when nobody is signed in; the plant decides later. */
export function finishApplication(screen: ScreenNavigation): void {
  const { getUserInfo, getAccountInfo } = useLoginStore()
  screen.openRoute(getUserInfo ? 'myinfo' : getAccountInfo ? 'myaccountinfo' : 'pwdlogin', undefined, { replace: true })
  showAlert({ title: '用户注册', message: '提交成功，请耐心等待审核', kind: 'success' })
}
