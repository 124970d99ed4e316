import { navigation } from '@/app/navigation'
import { EditionFlags } from '@/config/editions'
import { useLoginStore } from '@/store/modules/login'
import { showAlert } from '@/ui/alert'
import { LocalStore } from '@/util/localStore'

/**
 * Opens the first screen for joining a plant. Saves the user's phone number and name, which `KroJoinForm` sends to the
 * plant.
 */
export function joinPlant(person: { mobileNo?: string; name?: string } | undefined): void {
  LocalStore.set('registerPhone', person?.mobileNo ?? '')
  LocalStore.set('registerName', person?.name ?? '')
  if (EditionFlags.group !== 'zel') return navigation.openRoute('rolechoose')
  // This edition's form also sends the password, which may no longer be in memory.
  if (useLoginStore().getPassword) return navigation.openRoute('zeltenantregister')
  showAlert({ title: '重新登陆', message: '密码信息已过期，请重新登陆', kind: 'info', closesAfter: 3000 })
  navigation.openRoute('pwdlogin')
}
