import { endSession } from '@/store/endSession'
import { showAlert } from '@/util/alert'

/** A plant that this edition may not open ends the sign-in: a reload must not let the user in. */
export function refuseTenant({ name }: { name: string }): void {
  endSession()
  showAlert({ title: '访问搅拌站', message: `不能访问${name}，请前往合适域名`, kind: 'error' })
}
