import { navigation } from '@/app/navigation'
import { EditionFlags } from '@/config/editions'
import { useLoginStore } from '@/store/modules/login'
import { showAlert } from '@/util/alert'
import { LocalStore } from '@/util/localStore'

/** Leads to the application for another plant, which goes out under the person's number and name. */
export function joinPlant(person: { mobileNo?: string; name?: string } | undefined): void {
  LocalStore.set('registerPhone', person?.mobileNo ?? '')
  LocalStore.set('registerName', person?.name ?? '')
  if (EditionFlags.group !== 'zel') return navigation.openRoute('rolechoose')
  // That application signs in anew, with the password typed last.
  if (useLoginStore().getPassword) return navigation.openRoute('zeltenantregister')
  showAlert({ title: '重新登陆', message: '密码信息已过期，请重新登陆', kind: 'info', closesAfter: 3000 })
  navigation.openRoute('pwdlogin')
}
