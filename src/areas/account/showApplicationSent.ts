import type { ScreenNavigation } from '@/app/useScreen'
import { useLoginStore } from '@/store/modules/login'
import { showAlert } from '@/ui/alert'

/** Tells the user that the application was sent. Opens their own page, or the login page if no user is signed in. */
export function showApplicationSent(screen: ScreenNavigation): void {
  const { getUserInfo, getAccountInfo } = useLoginStore()
  screen.openRoute(getUserInfo ? 'myinfo' : getAccountInfo ? 'myaccountinfo' : 'pwdlogin', undefined, { replace: true })
  showAlert({ title: '用户注册', message: '提交成功，请耐心等待审核', kind: 'success' })
}
