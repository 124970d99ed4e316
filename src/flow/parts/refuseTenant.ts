import { endSession } from '@/store/session/endSession'
import { showAlert } from '@/ui/alert'

/** Signs the user out, because this edition may not open their plant. Otherwise a reload would open it. */
export function refuseTenant({ name }: { name: string }): void {
  endSession()
  showAlert({ title: '访问搅拌站', message: `不能访问${name}，请前往合适域名`, kind: 'error' })
}
